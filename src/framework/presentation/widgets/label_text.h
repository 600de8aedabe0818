#pragma once

#include "engine/ui/label.h"
#include "framework/framework.h"

namespace Tarsel {

// A text and its colour, for code that doesn't care what shows them.
class TextBase : public Component {
  COMPONENT(TextBase, Component)
 public:
  virtual const std::string& Text() const = 0;
  virtual void SetText(std::string text) = 0;
  virtual engine::Color Color() const = 0;
  virtual void SetColor(engine::Color color) = 0;
};

// Text and colour of the label on its own object.
class MeshLabelText : public TextBase {
  COMPONENT(MeshLabelText, TextBase)
 public:
  const std::string& Text() const override { return Shown().text; }
  void SetText(std::string text) override { Shown().text = std::move(text); }
  engine::Color Color() const override { return Shown().color; }
  void SetColor(engine::Color color) override { Shown().color = color; }

 protected:
  virtual Label& Shown() const { return *Ptr<Label>(Get<Label>()); }
};

// Text and colour of any label.
class BasicLabelText : public MeshLabelText {
  COMPONENT(BasicLabelText, MeshLabelText)
  SETTINGS((Ptr<Label>, _text))  // without one, that on its own object
 public:
  struct Anchor {
    TextAlign align;
    TextVerticalAlign verticalAlign;
    friend bool operator==(const Anchor&, const Anchor&) = default;
  };
  Anchor Alignment() const { return {Shown().align, Shown().verticalAlign}; }
  void SetAlignment(Anchor anchor);

 protected:
  Label& Shown() const override { return _text ? *_text : MeshLabelText::Shown(); }
};

}  // namespace Tarsel
