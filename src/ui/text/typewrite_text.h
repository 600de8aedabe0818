#pragma once

#include "engine/core/loop.h"
#include "engine/ui/label.h"
#include "framework/framework.h"

namespace Korvane {

// Shows the text of its label letter by letter, with a sound for each word.
class TypewriteText : public Component {
  COMPONENT(TypewriteText, Component)
  SETTINGS((int, _baseTextSpeed, 50),  // milliseconds a letter
           (bool, _playOnAwake), (bool, _isLoop), (float, _loopDelayTime, 1.0f))
 public:
  bool IsPause = false;  // holds a looping text before its next round

  // `textSpeedRate` 2 takes twice as long; 0 shows everything at once. The task has ended already: listen to
  // OnComplete for the end of the text.
  Task<> StartTypewritingAsync(std::string originalText, float textSpeedRate = 1, bool playSE = true);
  // What is visible stays. Both are false while nothing runs.
  bool StopTypewriting();
  bool CompleteTypewriting();
  Stream<Unit> OnComplete() const { return _completeSubject; }
  bool IsTypewriting() const { return _isTypewritingRunning; }

 protected:
  void OnCreated() override;
  void OnDestroyed() override { CleanUp(); }

 private:
  void Begin(std::string originalText, float textSpeedRate, bool playSE);
  void Tick();
  void Reveal();
  void CleanUp();
  Task<> StartAgainAsync();

  Ptr<Label> _mainText;
  std::string _originalText;
  bool _playSE = false;
  ScopedSubscription _ticks;
  Subject<Unit> _completeSubject;
  bool _isTypewritingRunning = false;
  int _run = 0;
};

// Types the label's own text each time it is shown.
class UITMPWriter : public Component {
 public:
  NESTED_ENUM(TypewriterAlgorithm, AppendChar, MaxVisibleCharIncrease);
  COMPONENT(UITMPWriter, Component)
  SETTINGS((Ptr<Label>, m_TextMesh), (float, m_CharSpeed, 2.0f),  // letters a second
           (UITMPWriter::TypewriterAlgorithm, m_TypewriterAlgorithm),
           (bool, m_Loop))  // else it types once, and the text stays
 public:
  bool IsRunning() const { return _writing.Running(); }
  float TimeInterval() const { return 1 / std::max(0.01f, m_CharSpeed); }

 protected:
  void OnActivated() override;

 private:
  Routine Write();
  std::string _originalText;
  Routine _writing;
};

}  // namespace Korvane
