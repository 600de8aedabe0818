/*
 * Edits a single line of text. New text goes through Change, which filters it, mends the caret and
 * shows the result; Set then tells listeners, SetSilently doesn't. While the field is selected,
 * OnTyped sorts what arrives: settled text is inserted, a composition is kept apart and merely
 * shown at the caret, and keys move the caret, erase or finish. The caret is a byte offset into
 * the text, kept at the start of a letter or the end.
 */
#include "engine/ui/input_field.h"

#include "engine/core/loop.h"
#include "engine/core/text.h"
#include "engine/ui/event_system.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"

namespace engine {

REGISTER_COMPONENT(InputField);

void InputField::OnCreated() {
  if (label) {
    label->richText = false;
    label->wrap = false;
  }
  Show();
}

// Without control characters, and at most so many letters.
std::string InputField::Fitting(std::string_view typed, int room) const {
  std::string fitting;
  for (size_t at = 0; at < typed.size();) {
    auto end = NextLetter(typed, at);
    // Without a limit the room isn't looked at, so the negative one that Insert then works out
    // does no harm.
    if (characterLimit > 0 && room-- <= 0) break;
    if (static_cast<unsigned char>(typed[at]) >= ' ') fitting += typed.substr(at, end - at);
    at = end;
  }
  return fitting;
}

bool InputField::Change(std::string newText) {
  newText = Fitting(newText, characterLimit);
  if (newText == text) return false;
  text = std::move(newText);
  _caret = _caret < text.size() ? PreviousLetter(text, _caret + 1) : text.size();  // never inside a letter
  Show();
  return true;
}

void InputField::Set(std::string newText) {
  if (!Change(std::move(newText))) return;
  _changes.Publish(std::string(text));
  RunAll(onChange, text);
}

void InputField::SetSilently(std::string newText) { Change(std::move(newText)); }

// ── Writing ──

void InputField::OnSelected() {
  if (!Reacts()) return;
  _editing = true;
  _caret = text.size();
  Input::SetTextWanted(true);
  Show();
}

void InputField::OnDeselected() {
  // OnTyped calls this too when the field has been locked, so the real deselection later finds
  // nothing to do.
  if (!std::exchange(_editing, false)) return;
  Input::SetTextWanted(false);
  // What the input method hasn't settled yet was meant, too.
  Insert(std::exchange(_composition, {}));
  Show();
}

bool InputField::OnTyped(const InputEvent& event) {
  if (_editing && !Reacts()) OnDeselected();
  if (!_editing) return false;
  if (event.kind == InputEvent::Kind::Text) {
    TakeText(event.text);
  } else if (event.kind == InputEvent::Kind::Composition) {
    // A new composition ends the wait for an overtaken syllable.
    if (!event.text.empty()) _overtaken.clear();
    _composition = event.text;
    Show();
    // Drafts include the unsettled composition; changes don't.
    _drafts.Publish(Shown());
  } else if (event.kind == InputEvent::Kind::KeyDown && _composition.empty()) {
    PressKey(event.key);
  }
  return true;
}

// A key that an input method leaves alone, such as a digit, ends its composition, and may come before the
// syllable that it follows. That takes several bytes: a single one is another key.
void InputField::TakeText(const std::string& typed) {
  // While 가 is being composed, a typed 1 goes in and both are remembered. If 가 arrives next and
  // the 1 still stands before the caret, the 1 is replaced by 가1.
  auto composed = std::exchange(_composition, {});
  if (!composed.empty() && typed != composed) {
    _overtaken = composed;
    _overtaking.clear();
  } else if (typed.size() > 1 && typed == _overtaken && text.substr(0, _caret).ends_with(_overtaking)) {
    _overtaken.clear();
    Insert(typed + _overtaking, _overtaking.size());
    return;
  }
  auto inserted = Insert(typed);
  // Gathers all that goes in during the wait, so several digits can be put behind the syllable.
  if (!_overtaken.empty()) _overtaking += inserted;
}

// At the caret, in place of so many bytes before it. Returns what had room.
std::string InputField::Insert(std::string_view typed, size_t replaced) {
  auto newText = text;
  // The caret steps back in the same expression, so at least that many bytes must lie before it.
  newText.erase(_caret -= replaced, replaced);
  // Counted after the removal: with a limit of 10 and 9 letters, one of them replaced, there is
  // room for 2.
  auto fitting = Fitting(typed, characterLimit - LetterCount(newText));
  newText.insert(_caret, fitting);
  // Moved before Set, because Change checks the caret against the new text and shows the text with
  // it.
  _caret += fitting.size();
  Set(std::move(newText));
  return fitting;
}

void InputField::Erase(size_t from, size_t to) {
  auto newText = text;
  newText.erase(from, to - from);
  _caret = from;
  Set(std::move(newText));
}

void InputField::PressKey(Key key) {
  switch (key) {
    case Key::Backspace:
      return Erase(PreviousLetter(text, _caret), _caret);
    case Key::Delete:
      return Erase(_caret, NextLetter(text, _caret));
    case Key::Left:
      _caret = PreviousLetter(text, _caret);
      return;
    case Key::Right:
      _caret = NextLetter(text, _caret);
      return;
    case Key::Home:
      _caret = 0;
      return;
    case Key::End:
      _caret = text.size();
      return;
    case Key::Return:
      // Editing ends before the submission is told, so its listeners find the field deselected.
      EventSystem::Select(nullptr);
      return _submits.Publish();
    case Key::Escape:
      return EventSystem::Select(nullptr);
    default:
      return;
  }
}

// ── Looks ──

std::string InputField::Shown() const {
  auto shown = text;
  return shown.insert(_caret, _composition);
}

void InputField::Show() {
  auto shown = Shown();
  if (label) label->text = shown;
  if (placeholder) placeholder->SetActive(shown.empty());
  if (_caretMark) _caretMark->SetActive(_editing);
}

// Blanks at the end of a text have no width, so something stands behind them.
float InputField::WidthBefore(std::string_view shown, size_t place) const {
  return label->Measure(std::string(shown.substr(0, place)) + "|").x - label->Measure("|").x;
}

// From the left edge of the label.
float InputField::TextStart(std::string_view shown) const {
  // A text 120 wide in a label of 200 starts at 0, 40 or 80 for left, centre or right.
  float room = label->Host().Rectangle()->Width() - label->Measure(shown).x;
  return label->align == TextAlign::Left ? 0 : label->align == TextAlign::Right ? room : room / 2;
}

void InputField::OnPointerClick(const PointerEvent& event) {
  // It may have stayed selected while it was locked or hidden.
  if (!_editing && EventSystem::Selected() == &Host()) OnSelected();
  if (!_editing || !label || !_composition.empty()) return;
  // Nothing is being composed here, so the text alone is what is shown, and x counts from its
  // start.
  float x = event.PointIn(label->Host()).x - label->Host().Rectangle()->LocalBox().min.x - TextStart(text);
  _caret = 0;
  while (_caret < text.size()) {
    auto next = NextLetter(text, _caret);
    // The middle of a letter decides: for one from 20 to 30, a tap at 24 puts the caret before it,
    // one at 26 behind it.
    if (x < (WidthBefore(text, _caret) + WidthBefore(text, next)) / 2) break;
    _caret = next;
  }
}

void InputField::OnLateFrame() {
  if (!_editing || !label) return;
  auto corners = Host().Rectangle()->WorldCorners();
  Input::SetTextPlace(corners[0], corners[2]);
  if (!_caretMark) {
    auto& mark = Object::Create("Caret", &label->Host());
    auto& line = mark.Add<Image>();
    line.color = label->color;
    // Otherwise the mark would be hit by touches itself.
    line.raycastTarget = false;
    line.Host().Rectangle()->anchorMin = line.Host().Rectangle()->anchorMax = {0, 0.5f};
    _caretMark = &mark;
  }
  auto& place = *_caretMark->Rectangle();
  place.SetSize({3, label->fontSize * 1.2f});
  // Behind the composition, which stands at the caret without being part of the text.
  place.anchoredPosition = {TextStart(label->text) + WidthBefore(label->text, _caret + _composition.size()),
                            0};
  // Shown for the first 0.6 of each second.
  _caretMark->SetActive(std::fmod(Time::Now(Clock::Unscaled), 1.0) < 0.6);
}

}  // namespace engine
