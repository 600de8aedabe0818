/*
 * Combines each language, speaker and line of a voice sheet into one tune, so that two languages,
 * three speakers and four lines give 24 files, returned as JSON text by path.
 */
#include "voices.h"

#include "engine/io/files.h"
#include "engine/reflect/json.h"
#include "engine/sound/tune.h"

namespace Korvane {
namespace {

struct Speaker {
  FIELDS((TuneWave, Wave), (float, Shift))  // in half tones
};

struct VoiceLine {
  FIELDS((std::string, Notes), (float, Slide))
};

// Written out, std::map<std::string, T> has a comma of its own, which would get in the way of the
// one between type and name in FIELDS.
template <class T>
using ByName = std::map<std::string, T>;

struct VoiceSheet {
  FIELDS((ByName<float>, Languages),  // each shifts the notes further
         (ByName<Speaker>, Speakers), (ByName<VoiceLine>, Lines))
};

}  // namespace

std::map<std::string, std::string> SingVoices(const std::string& source, Complaints& complaints) {
  UnknownWords mistakes([&](auto& word) { complaints.push_back(fmt::format("{}: {}", source, word)); });
  // A missing source reads as an empty sheet, which gives no files.
  auto sheet = FromJson<VoiceSheet>(Files::Read(source).value_or("{}"));

  std::map<std::string, std::string> files;
  // The shifts add up: a language's 2 and a speaker's -5 make -3 half tones.
  for (auto& [language, shift] : sheet.Languages)
    for (auto& [hero, speaker] : sheet.Speakers)
      for (auto& [name, line] : sheet.Lines)
        files[fmt::format("Sound/Voice/{0}/{1}/{1}_{2}.tune.json", language, hero, name)] =
            ToJson(Tune{.Voices = {{.Wave = speaker.Wave,
                                    .Notes = line.Notes,
                                    .Volume = 0.45f,
                                    .Attack = 0.02f,
                                    .Ring = 0.2f,
                                    .Slide = line.Slide,
                                    .Shift = shift + speaker.Shift}}});
  return files;
}

}  // namespace Korvane
