#pragma once

#include "engine/reflect/type.h"
#include "engine/sound/sound_clip.h"

namespace engine {

// Drum is noise about its note, and Bell has a bell's overtones.
ENUM(TuneWave, Sine, Soft, Bright, Bell, Drum);

// Notes one after the other, each with its length in beats; a note without one is as long as the last.
// Plus signs make chords and a dash is a rest: "C4:1 E4 G4 -:0.5 C4+E4+G4:2".
struct TuneVoice {
  FIELDS((TuneWave, Wave), (std::string, Notes), (float, Volume, 0.3f),
         (float, Attack, 0.003f),  // seconds to full loudness
         (float, Ring, 0.3f),      // seconds until a note has died away
         (float, Slide),           // half tones that a note rises meanwhile
         (float, Shift),           // half tones that all notes lie higher
         (bool, Repeats))          // until the end of the longest voice
};

// A sound or a little music made of notes. Its file is NAME.tune.json. In a loop, what still rings at the end
// goes on at the beginning.
struct Tune {
  FIELDS((float, Tempo, 60.0f), (bool, Loop), (std::vector<TuneVoice>, Voices))  // beats a minute
  float Length() const;
  SoundSamples Render() const;
};

// Hertz of "C4" or "F#5"; 0 for none.
float PitchOf(std::string_view note);

}  // namespace engine
