/*
 * Turns notes written as text into samples. A decoded tune is asked for its length at once, while
 * Render runs only when the clip's samples are wanted. Both read the notes with ReadNotes, so they
 * agree on the times; Render then lets AddNote mix each note into one buffer of floats, which is
 * cut to 16 bits at the end.
 */
#include "engine/sound/tune.h"

#include <glm/gtc/constants.hpp>

#include "engine/core/text.h"
#include "engine/reflect/json.h"

namespace engine {
namespace {

constexpr int rate = 22050;

const bool tuneRegistered =
    RegisterAssetDecoder(AssetKind::Sound, ".tune.json", [](std::string_view bytes, auto&) {
      auto tune = FromJson<Tune>(bytes);
      return std::make_shared<SoundClip>(tune.Length(), [tune] { return tune.Render(); });
    });

struct Note {
  double start;  // seconds
  float pitch;
};

// Returns the voice's length.
double ReadNotes(const TuneVoice& voice, float tempo, std::vector<Note>* notes) {
  double time = 0;
  float beats = 1;
  std::istringstream words(voice.Notes);
  for (std::string word; words >> word;) {
    auto colon = word.find(':');
    // The length stays for the words after it: "C4:1 E4 G4:2" at tempo 120 starts notes at 0, 0.5
    // and 1 s and returns 2 s.
    if (colon != word.npos) beats = std::strtof(word.c_str() + colon + 1, nullptr);
    std::istringstream chord(word.substr(0, colon));
    for (std::string note; notes && std::getline(chord, note, '+');)
      if (float pitch = PitchOf(note); pitch > 0) notes->push_back({time, pitch});
    time += beats * 60 / tempo;
  }
  return time;
}

float Sine(double turns) { return static_cast<float>(std::sin(turns * glm::two_pi<double>())); }

float WaveAt(TuneWave wave, double turns, float age) {
  switch (wave) {
    case TuneWave::Sine:
      return Sine(turns);
    case TuneWave::Soft:
      return 0.8f * Sine(turns) + 0.15f * Sine(2 * turns) + 0.05f * Sine(3 * turns);
    case TuneWave::Bright:
      return 0.6f * Sine(turns) + 0.25f * Sine(3 * turns) + 0.15f * Sine(5 * turns);
    case TuneWave::Bell:
      return 0.6f * Sine(turns) + (0.25f * Sine(2.76 * turns) + 0.15f * Sine(5.4 * turns)) * (1 - age);
    case TuneWave::Drum:
      break;
  }
  return 0;
}

void AddNote(const TuneVoice& voice, const Note& note, bool wraps, std::vector<float>& sum) {
  auto start = static_cast<size_t>(note.start * rate);
  auto count = static_cast<size_t>(voice.Ring * rate);
  double turns = 0;
  uint32_t random = 1;
  float noise = 0;
  for (size_t i = 0; i < count; ++i) {
    float age = static_cast<float>(i) / static_cast<float>(count);
    double pitch = note.pitch * std::exp2((voice.Shift + voice.Slide * age) / 12);
    // Adding up the turns keeps the wave unbroken while Slide changes the pitch.
    turns += pitch / rate;
    float value = WaveAt(voice.Wave, turns, age);
    if (voice.Wave == TuneWave::Drum) {
      random = random * 1664525 + 1013904223;
      float next = static_cast<float>(random >> 8) / static_cast<float>(1 << 23) - 1;
      noise += (next - noise) * std::min(1.0f, static_cast<float>(pitch) * 6 / rate);
      value = noise + 0.5f * Sine(turns);
    }
    float attack = std::min(1.0f, static_cast<float>(i) / (voice.Attack * rate + 1));
    // The last factor brings the note to silence at the end of Ring, where exp alone would still
    // leave about 0.018.
    float loudness = attack * std::exp(-4 * age) * (1 - age);
    size_t at = start + i;
    if (at >= sum.size()) {
      if (!wraps) return;
      at %= sum.size();
    }
    sum[at] += value * loudness * voice.Volume;
  }
}

}  // namespace

float PitchOf(std::string_view note) {
  // A letter's place is its number of half tones above C, the blanks being the sharps: C is 0, F
  // 5, A 9.
  constexpr std::string_view names = "C D EF G A B";
  auto place = note.empty() ? names.npos : names.find(note[0]);
  if (place == names.npos || note[0] == ' ') return 0;
  note.remove_prefix(1);
  int half = static_cast<int>(place);
  if (note.starts_with('#')) {
    ++half;
    note.remove_prefix(1);
  }
  int octave = note.size() == 1 ? note[0] - '0' : 4;
  // A4 gives 9 - 9 + 0 = 0 and so 440; C5 gives 0 - 9 + 12 = 3, about 523.
  return 440 * std::exp2(static_cast<float>(half - 9 + (octave - 4) * 12) / 12);
}

float Tune::Length() const {
  double longest = 0;
  for (auto& voice : Voices) {
    double length = ReadNotes(voice, Tempo, nullptr);
    if (!Loop) {
      std::vector<Note> notes;
      ReadNotes(voice, Tempo, &notes);
      // What plays once lasts until its last note has rung, so rests at the end don't count; a
      // loop keeps its written length, rests included.
      length = notes.empty() ? 0 : notes.back().start + voice.Ring;
    }
    longest = std::max(longest, length);
  }
  return static_cast<float>(longest);
}

SoundSamples Tune::Render() const {
  double length = Length();
  std::vector<float> sum(static_cast<size_t>(length * rate));
  if (sum.empty()) return {};
  for (auto& voice : Voices) {
    std::vector<Note> notes;
    double own = ReadNotes(voice, Tempo, &notes);
    // Without a length the rounds below would never move on.
    if (own <= 0) continue;
    // Without Repeats only round 0 runs; the millisecond less keeps rounding from beginning one
    // more round at the very end.
    for (double round = 0; round < (voice.Repeats ? length - 0.001 : 0.001); round += own)
      for (auto note : notes) {
        note.start += round;
        if (note.start < length) AddNote(voice, note, Loop, sum);
      }
  }
  SoundSamples samples{.rate = rate};
  samples.values.reserve(sum.size());
  for (float value : sum)
    samples.values.push_back(static_cast<int16_t>(std::clamp(value, -1.0f, 1.0f) * INT16_MAX));
  return samples;
}

}  // namespace engine
