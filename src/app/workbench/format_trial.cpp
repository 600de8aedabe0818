/*
 * On start, sends a word through the cipher and back and prints built-in MessagePack texts as
 * JSON; afterwards keys work an effect. The texts come through BuiltinBytes, which warns and
 * returns nothing for a missing one, and its callers then skip that text.
 */
#include "app/workbench/format_trial.h"

#include "engine/assets/asset.h"
#include "engine/input/input.h"
#include "framework/data/assets/file_downloader.h"
#include "framework/data/crypto/crypto_manager.h"
#include "framework/data/util/base64.h"

namespace Korvane {

REGISTER_COMPONENT(testquill);

namespace {

std::optional<std::string> BuiltinBytes(const std::string& name) {
  if (auto text = BuiltinAssets().Load<TextAsset>(name)) return text->Bytes;
  LogWarning("There is no built-in text {}", name);
  return std::nullopt;
}

}  // namespace

void testquill::OnStarted() {
  CryptoManager crypto(testKey, CryptoOption());
  // One object does both directions with one key, so the log shows the word again if they agree.
  LogError("{}", ToBase64(crypto.Decrypt(crypto.Encrypt("quill"))));
  for (auto* name : {"HeroMaster", "HeroMaster__"})
    if (auto bytes = BuiltinBytes(name)) LogInfo("{}", WriteJson(ParseMessagePack(*bytes)));
}

void testquill::OnFrame() {
  if (effect && Input::Pressed(Key::Q)) effect->Stop();
  if (effect && Input::Pressed(Key::R)) effect->Play();
}

void testquill::LogResourceList() {
  if (auto bytes = BuiltinBytes("ResourceList"))
    for (auto& [name, file] : FromMessagePack<FileList>(*bytes))
      LogInfo("{} {} {}", name, file.Version, file.Size);
}

void testquill::LogTestRecord() {
  auto bytes = BuiltinBytes("testquill");
  if (!bytes) return;
  // The same bytes are read by way of JSON text here and straight from the map below, so that the
  // two logged lines can be compared.
  LogInfo("{}", ToJson(FromJson<TestQuill>(WriteJson(ParseMessagePack(*bytes)))));
  LogInfo("------------");
  LogInfo("{}", ToJson(FromMessagePackMap<TestQuill>(*bytes)));
}

}  // namespace Korvane
