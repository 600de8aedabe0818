/*
 * Reveals a label's text letter by letter, in two independent components. TypewriteText raises the
 * label's count of visible letters on a repeating timer; Begin sets up a run, Tick ends or repeats
 * it, and CleanUp closes it and tells the listeners. UITMPWriter does its work in a routine that
 * starts at each activation and either lengthens the text itself or raises the visible count.
 */
#include "ui/text/typewrite_text.h"

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "framework/upward.h"

namespace Korvane {

REGISTER_COMPONENT(TypewriteText);
REGISTER_COMPONENT(UITMPWriter);

namespace {

constexpr const char* typingSound = "Talk_2";

bool IsBlankAt(std::string_view text, int letter) {
  // Walks letter by letter from the front, since a letter can take several bytes and its number is
  // not its place in the string.
  size_t place = 0;
  while (letter-- > 0) place = NextLetter(text, place);
  return place < text.size() && text[place] == ' ';
}

}  // namespace

void TypewriteText::OnCreated() {
  _mainText = Get<Label>();
  if (_playOnAwake && _mainText) Begin(_mainText->text, 1, true);
}

Task<> TypewriteText::StartTypewritingAsync(std::string originalText, float textSpeedRate, bool playSE) {
  Begin(std::move(originalText), textSpeedRate, playSE);
  return Task<>::FromResult();
}

void TypewriteText::Begin(std::string originalText, float textSpeedRate, bool playSE) {
  if (!_mainText) return;
  ++_run;
  // Milliseconds, rounded down: 50 at a rate of 1.5 gives 75, and at 0.01 gives 0, which shows
  // everything at once and still publishes the end.
  int interval = static_cast<int>(static_cast<float>(_baseTextSpeed) * textSpeedRate);
  _mainText->text = originalText;
  _originalText = std::move(originalText);
  if (interval <= 0) {
    _mainText->maxVisibleCharacters = -1;
    CleanUp();
    return;
  }
  _playSE = playSE;
  _isTypewritingRunning = true;
  _mainText->maxVisibleCharacters = 0;
  if (playSE) PlaySoundEffect(typingSound);
  double seconds = interval / 1000.0;
  _ticks = Interval(seconds).Subscribe([this] { Tick(); }).AddTo(*this);
}

void TypewriteText::Tick() {
  // Asked before the next letter is shown: of three letters, two are visible when the last tick
  // comes. An empty text ends at its first tick.
  bool isLast = _mainText->maxVisibleCharacters >= LetterCount(_originalText) - 1;
  Reveal();
  if (!isLast) return;
  if (!_isLoop) return CleanUp();
  _isTypewritingRunning = false;
  _ticks.Dispose();
  StartAgainAsync().Forget();
}

void TypewriteText::Reveal() {
  int visible = ++_mainText->maxVisibleCharacters;
  // After the increment, `visible` is the index of the next letter. In "Hi you" the blank at 2
  // sounds for the second word; Begin has already sounded for the first.
  if (_playSE && IsBlankAt(_mainText->text, visible)) PlaySoundEffect(typingSound);
}

Task<> TypewriteText::StartAgainAsync() {
  int run = _run;
  co_await Until([this] { return !IsPause && Host().ActiveInTree(); });
  if (_loopDelayTime >= 0.1f) co_await Delay(_loopDelayTime);
  // A Begin during the waits has raised _run, and its text must not be started over by this older
  // round.
  if (!Alive() || run != _run) co_return;
  Begin(_mainText->text, 1, true);
  Reveal();
}

void TypewriteText::CleanUp() {
  // Publishes last, so that a listener may start the next text at once without its timer being
  // disposed here.
  _isTypewritingRunning = false;
  _ticks.Dispose();
  _completeSubject.Publish();
}

bool TypewriteText::StopTypewriting() {
  if (!_isTypewritingRunning) return false;
  CleanUp();
  return true;
}

bool TypewriteText::CompleteTypewriting() {
  if (!_isTypewritingRunning) return false;
  _mainText->maxVisibleCharacters = LetterCount(_originalText);
  CleanUp();
  return true;
}

// ── Texts that type themselves ──

void UITMPWriter::OnActivated() {
  if (!m_TextMesh) return;
  // Read once and kept, because an appending run that is cut short leaves only part of the text in
  // the label.
  if (_originalText.empty()) _originalText = m_TextMesh->text;
  _writing = Start(Write());
}

Routine UITMPWriter::Write() {
  bool appends = m_TypewriterAlgorithm == TypewriterAlgorithm::AppendChar;
  auto show = [&](size_t bytes, int letters) {
    m_TextMesh->text = appends ? _originalText.substr(0, bytes) : _originalText;
    m_TextMesh->maxVisibleCharacters = appends ? -1 : letters;
  };
  do {
    show(0, 0);
    for (size_t place = 0; place < _originalText.size();) {
      place = NextLetter(_originalText, place);
      show(place, LetterCount(_originalText.substr(0, place)));
      // Follows the last letter too, so a looping text stands complete for one interval: half a
      // second at a speed of 2.
      co_await Delay(TimeInterval());
    }
  } while (m_Loop);
  LogTrace("Typewriter effect is completed");
}

}  // namespace Korvane
