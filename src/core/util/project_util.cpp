/*
 * Gathers helpers for texts, numbers, letters, MD5, files and small effects on objects. The
 * digests all come from the ToMD5 that takes bytes, and the letter tests serve both the search for
 * Korean or Japanese text and the escaping of URLs. Failures surface in different ways: some
 * helpers throw FileError or FormatError, others return a fallback such as -1, 0 or an empty
 * result.
 */
#include "core/util/project_util.h"

#include <openssl/evp.h>

#include <charconv>
#include <filesystem>

#include "engine/anim/animator.h"
#include "engine/anim/tween.h"
#include "engine/core/random.h"
#include "engine/core/text.h"
#include "engine/io/device.h"
#include "engine/io/files.h"
#include "framework/data/network/base_request.h"
#include "framework/data/util/mathf_ext.h"
#include "framework/presentation/popup/popup_manager.h"
#include "framework/presentation/scene/scene_manager.h"
#include "framework/upward.h"

namespace Korvane {
namespace {

bool IsIn(char32_t letter, std::initializer_list<std::pair<char32_t, char32_t>> ranges) {
  return std::ranges::any_of(ranges,
                             [&](auto range) { return letter >= range.first && letter <= range.second; });
}

// Looks only at the letters that take three bytes, as all Korean and Japanese ones do.
bool HasEasternLetter(std::string_view text, bool (*fits)(char32_t)) {
  // A char may be negative and then widens to an int with its high bits set; the mask removes
  // those together with the marker bits of UTF-8.
  auto bits = [&](size_t place, int mask) { return static_cast<char32_t>(text[place] & mask); };
  // Moving on by single bytes is enough, as a continuation byte in UTF-8 never has 0xE0 as its
  // upper half. EA B0 80 gives 0xA000 + 0xC00 + 0 = 0xAC00, the first Korean syllable. Adding 2 to
  // `i`, not taking it from the size, keeps texts of under two bytes from wrapping around.
  for (size_t i = 0; i + 2 < text.size(); ++i)
    if (bits(i, 0xF0) == 0xE0 && fits(bits(i, 0x0F) << 12 | bits(i + 1, 0x3F) << 6 | bits(i + 2, 0x3F)))
      return true;
  return false;
}

}  // namespace

std::string ProjectUtil::CheckString(std::string_view text) {
  return ReplaceAll(ReplaceAll(std::string(text), "//", "/"), "\\n", "\n");
}

std::string ProjectUtil::CurrentSceneName() {
  auto* scene = SceneManager::CurrentScene();
  return scene ? SceneManager::ToSceneName(scene->GetClass().name) : "";
}

ScopedSubscription ProjectUtil::ShowLoading() {
  if (!PopupManager::Current()) return {};
  PopupManager::Current()->ShowLoading(true);
  return Subscription::FromAction([] {
    // The manager is asked for anew at the end, since the one from the start may be gone by then.
    if (auto* popups = PopupManager::Current()) popups->ShowLoading(false);
  });
}

// ── Numbers and time ──

int ProjectUtil::GetRandom(int baseValue, int randomDegree) {
  // Halves go to the even number: a degree of 5 gives 2 and so 98 to 102 around 100, while 7 gives
  // 4 and so 96 to 104.
  int half = MathfExt::RoundToEvenInt(static_cast<float>(randomDegree) * 0.5f);
  return Random::Range(baseValue - half, baseValue + half + 1);
}

std::string ProjectUtil::ProcessRemainingTime(const std::string& baseText, int remainingSeconds) {
  auto word = [](const std::string& unit) { return LocalizeText("SYSTEM_COMMON_TIMEREMAINING_TXT_" + unit); };
  if (remainingSeconds == 0) return baseText + word("INFINITE");
  // The first unit that fits at least once wins and the rest is dropped: 90000 seconds are 1 day,
  // and 7199 are 1 hour. 1 to 59 seconds fit none and get the text for less than a minute.
  for (auto [seconds, unit] : {std::pair(86400, "DAY"), {3600, "HOUR"}, {60, "MINUTE"}})
    if (int count = remainingSeconds / seconds) return fmt::format("{}{}{}", baseText, count, word(unit));
  return baseText + word("LESSTHANMIN");
}

// ── Texts ──

std::string ProjectUtil::GetNameByUrl(const std::string& url) {
  auto slash = url.rfind('/');
  size_t start = slash == url.npos || slash == 0 ? 0 : slash + 1;
  // Ends at the first dot after the start, so "a/b.c.png" gives "b". Without a dot the length is
  // still beyond the end, and substr takes all that is left. Searching from 1 at the earliest lets
  // ".png" stay whole.
  return url.substr(start, url.find('.', std::max<size_t>(start, 1)) - start);
}

int ProjectUtil::GetExtractStringConvertInt(std::string_view text, char separateWord) {
  auto place = text.find(separateWord);
  // A caller can't tell this -1 from a number that was really there, as in "a:-1".
  if (place == text.npos) return -1;
  auto digits = Trim(text.substr(place + 1));
  int number = 0;
  auto [end, error] = std::from_chars(digits.begin(), digits.end(), number);
  // from_chars reports success once it has read some digits, so "12a" is caught only by the
  // comparison with the end. A leading plus sign and a number too large for an int throw as well.
  if (error != std::errc() || end != digits.end())
    throw FormatError(fmt::format("\"{}\" is no number", digits));
  return number;
}

bool ProjectUtil::IsEnglish(char32_t ch) { return IsIn(ch, {{'A', 'Z'}, {'a', 'z'}}); }
bool ProjectUtil::IsNumeric(char32_t ch) { return IsIn(ch, {{'0', '9'}}); }
// Whole syllables and the single letters of the compatibility block; the conjoining letters from
// 0x1100 on don't count.
bool ProjectUtil::IsKorean(char32_t ch) { return IsIn(ch, {{0xAC00, 0xD7A3}, {0x3131, 0x318E}}); }
// Overlaps with IsKatakana at 0x3099 to 0x309C, 0x30A0 and 0x30FC, so being one doesn't rule out
// the other.
bool ProjectUtil::IsHiragana(char32_t c) { return IsIn(c, {{0x3041, 0x30A0}, {0x30FC, 0x30FC}}); }
bool ProjectUtil::IsKatakana(char32_t c) {
  return IsIn(c, {{0x3099, 0x309C}, {0x30A0, 0x30FF}, {0x31F0, 0x31FF}, {0xFF65, 0xFF9F}});
}
bool ProjectUtil::IsKanji(char32_t c) {
  return IsIn(c, {{0x4E00, 0x9FCF}, {0x3400, 0x4DBF}, {0xF900, 0xFAFF}});
}

bool ProjectUtil::ContainsKorean(std::string_view text) { return HasEasternLetter(text, &IsKorean); }
bool ProjectUtil::ContainsJapanese(std::string_view text) {
  return HasEasternLetter(text, [](char32_t c) { return IsHiragana(c) || IsKanji(c) || IsKatakana(c); });
}

// ── MD5 ──

std::string ProjectUtil::ToMD5(std::span<const std::byte> input) {
  std::array<uint8_t, 16> digest;
  if (!EVP_Digest(input.data(), input.size(), digest.data(), nullptr, EVP_md5(), nullptr))
    throw std::runtime_error("this system has no MD5");
  std::string digits;
  for (auto byte : digest) digits += fmt::format("{:02X}", byte);
  return digits;
}

std::string ProjectUtil::ToMD5(std::string_view input) {
  return ToLower(ToMD5(std::as_bytes(std::span(input))));
}

std::string ProjectUtil::GetMD5(const std::string& filePath) {
  auto bytes = Files::Read(filePath);
  if (!bytes) throw FileError("can't read " + filePath);
  return ToMD5(std::as_bytes(std::span(*bytes)));
}

bool ProjectUtil::ValidateMD5(const std::string& filePath, std::string_view hash) {
  // The comparison is exact, and GetMD5 gives capital digits: a hash with small letters doesn't
  // match. A missing file gives false, but one that exists and can't be read throws FileError.
  return Files::Exists(filePath) && GetMD5(filePath) == hash;
}

// ── Files and the device ──

void ProjectUtil::DirectoryCopy(const std::string& sourceDirName, const std::string& destDirName,
                                bool copySubDirs, bool overwrite) {
  namespace fs = std::filesystem;
  if (!fs::is_directory(sourceDirName))
    throw FileError("Source directory does not exist or could not be found: " + sourceDirName);
  auto options = overwrite ? fs::copy_options::overwrite_existing : fs::copy_options::none;
  try {
    fs::create_directories(destDirName);
    // The options also hold for the files inside copied subdirectories. If an entry fails, the
    // copying stops there, and what was copied before it stays.
    for (auto& entry : fs::directory_iterator(sourceDirName))
      if (copySubDirs || !entry.is_directory())
        fs::copy(entry, destDirName / entry.path().filename(), options | fs::copy_options::recursive);
  } catch (const fs::filesystem_error& error) {
    throw FileError(error.what());
  }
}

bool ProjectUtil::IsNetworkable() { return Device::Reachable().Value() != Reachability::Offline; }

std::string ProjectUtil::MyEscapeURL(std::string_view url) {
  std::string escaped;
  // Goes by bytes, so a letter of several bytes becomes several escapes, and a space "%20". They
  // must be unsigned, or those from 0x80 up would be written as negative numbers.
  for (unsigned char letter : url) {
    bool isPlain = IsEnglish(letter) || IsNumeric(letter) || letter == '-' || letter == '_' || letter == '.';
    escaped += isPlain ? fmt::format("{:c}", letter) : fmt::format("%{:02X}", letter);
  }
  return escaped;
}

void ProjectUtil::SendEmail(const std::string& email, std::string_view title, std::string_view code) {
  auto body = fmt::format("Version : {}\r\n{}", BaseRequest::GetHeaderData().ApplicationVersion, code);
  Device::OpenAddress(
      fmt::format("mailto:{}?subject={}&body={}", email, MyEscapeURL(title), MyEscapeURL(body)));
}

// ── Objects ──

void ProjectUtil::ScaleAnimationForUpdateLabel(Object& target) {
  // The tween names only its end and its 0.3 seconds, so the double size has to be set first.
  // InExpo leaves most of the shrinking to the last moments.
  target.SetLocalScale(2);
  Tween::Scale(target, 1.0f, 0.3f).SetEase(Ease::InExpo);
}

float ProjectUtil::GetDurationAnimation(Animator& animator, std::string_view animationName) {
  if (auto clip = animator.Graph().FindClip(animationName)) return clip->Length;
  LogError("not found animation : {}", animationName);
  return 0;
}

std::array<glm::vec3, 3> ProjectUtil::GetTwoPathFromSpline(glm::vec3 p1, glm::vec3 p2, float midLengthRate,
                                                           float midPointRate, bool isRandom) {
  auto way = p2 - p1;
  // Unless left to chance, the side follows the direction, so that a positive `midLengthRate`
  // bends the path upwards both ways. From (0,0) to (10,0) with rates 0.2 and 0.5 the middle is
  // (5,2), and on the way back it is (5,2) again.
  bool isLeft = isRandom ? Random::Range(0, 2) == 0 : p1.x < p2.x;
  auto aside = glm::vec3(-way.y, way.x, 0) * (isLeft ? midLengthRate : -midLengthRate);
  return {p1, p1 + way * std::clamp(midPointRate, 0.0f, 1.0f) + aside, p2};
}

}  // namespace Korvane
