/*
 * Renders the sample tunes and compares their loudness. The median of the sound effects is the
 * measure: each effect must lie within a band around it, and the heroes' cries of pain must come
 * close to it or above.
 */
#include "engine/reflect/json.h"
#include "engine/sound/tune.h"
#include "packer/voices.h"
#include "sample_content.h"

// Whether the sample content's sounds can be heard beside each other.
namespace Korvane {
namespace {

// In decibels, of the loudest twentieth of a second.
float LoudnessOf(const std::string& tune) {
  auto sound = FromJson<Tune>(tune).Render();
  auto window = static_cast<size_t>(sound.rate / 20);
  // Keeps the logarithm away from zero when a tune is silent.
  double loudest = 1e-9;
  // Windows overlap by half, so that a short bang on the border of two isn't split and missed.
  for (size_t from = 0; from < sound.values.size(); from += window / 2) {
    auto part = std::span(sound.values).subspan(from);
    double energy = 0;
    for (double value : part.first(std::min(window, part.size()))) energy += value * value;
    loudest = std::max(loudest, energy / static_cast<double>(window));
  }
  // A steady 32768 would be 0 decibels, and half of that, 16384, about -6.
  return static_cast<float>(10 * std::log10(loudest / (32768.0 * 32768.0)));
}

float Median(std::vector<float> values) {
  // Sorts only as far as needed, in its own copy. Of an even number it takes the upper of the
  // middle two; there must be at least one value.
  std::ranges::nth_element(values, values.begin() + std::ssize(values) / 2);
  return values[values.size() / 2];
}

TEST(SampleSoundsTest, NoneDrownsTheOthersAndHeroesAreHeard) {
  const std::string resources = "sandbox/content/Resources/";
  // Keyed by tune, so one that stands in for several sounds counts once in the median.
  std::map<std::string, float> effects;
  for (auto& [path, tune] :
       FromJson<std::map<std::string, std::string>>(*Files::Read(resources + "Sound/StandIns.json")))
    if (path.starts_with("Sound/Se/"))
      effects[tune] = LoudnessOf(*Files::Read(resources + tune + ".tune.json"));
  std::vector<float> loudness;
  for (auto& [tune, each] : effects) loudness.push_back(each);
  float usual = Median(loudness);
  for (auto& [tune, each] : effects) {
    EXPECT_LT(each, usual + 7) << tune << " drowns the others";
    EXPECT_GT(each, usual - 15) << tune << " can't be heard";
  }

  Complaints complaints;
  for (auto& [file, tune] : SingVoices("sandbox/content/Voices.json", complaints))
    if (file.ends_with("_Damaged.tune.json"))
      EXPECT_GT(LoudnessOf(tune), usual - 1) << file << " is lost in a fight";
}

}  // namespace
}  // namespace Korvane
