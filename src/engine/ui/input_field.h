#pragma once

#include "engine/object/event_call.h"
#include "engine/ui/control.h"
#include "engine/ui/pointer_event.h"

namespace engine {

class Label;

// A line of text that the player writes. A tap on it begins the writing; a tap elsewhere, Return or the back
// key ends it.
class InputField : public Control, public SelectHandler, public ClickHandler, public TypeHandler {
  COMPONENT(InputField, Control)
  SETTINGS((std::string, text),         // read it; write it through Set
           (Ptr<Label>, label),         // shows the text
           (Ptr<Object>, placeholder),  // shown while there is none
           (int, characterLimit),       // 0: none
           (EventCalls, onChange))
  OPERATIONS(Set, SetSilently)
 public:
  // Real changes only.
  Stream<std::string> Changes() const { return _changes; }
  // The current text first, then the changes.
  Stream<std::string> Values() const { return WithCurrent(text, Changes()); }
  void Set(std::string newText);
  // Nobody is told.
  void SetSilently(std::string newText);
  // The text as it is seen, whenever an input method changes a part that it has not settled yet.
  Stream<std::string> Drafts() const { return _drafts; }
  bool Editing() const { return _editing; }
  // Return has ended the writing.
  Stream<Unit> Submits() const { return _submits; }

  void OnSelected() override;
  void OnDeselected() override;
  void OnPointerClick(const PointerEvent& event) override;
  bool OnTyped(const InputEvent& event) override;

 protected:
  void OnCreated() override;
  void OnDeactivated() override {
    _composition.clear();  // who listens may be gone
    OnDeselected();
  }
  void OnLateFrame() override;

 private:
  std::string Fitting(std::string_view typed, int room) const;
  bool Change(std::string newText);
  void TakeText(const std::string& typed);
  std::string Insert(std::string_view typed, size_t replaced = 0);
  void Erase(size_t from, size_t to);
  void PressKey(Key key);
  void Show();
  float WidthBefore(std::string_view shown, size_t place) const;
  float TextStart(std::string_view shown) const;
  std::string Shown() const;

  Subject<std::string> _changes, _drafts;
  Subject<Unit> _submits;
  Ptr<Object> _caretMark;
  std::string _composition;             // what an input method has not settled yet; it stands at the caret
  std::string _overtaken, _overtaking;  // a composition, and the later text that came before it
  size_t _caret = 0;                    // in bytes
  bool _editing = false;
};

}  // namespace engine
