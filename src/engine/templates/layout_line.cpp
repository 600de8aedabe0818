/*
 * Breaks a line of a layout into name, template path, repeat count and remaining words, and places
 * objects by the words about size and position. A Placement first gathers such words through Read
 * and changes nothing until Apply, which sizes the object and then fills, pins or leaves it to the
 * parent's group. TemplateSlots leads to the inner part that a word is meant for, and a registry
 * holds readers for further words.
 */
#include "engine/templates/layout_line.h"

#include "engine/core/text.h"
#include "engine/draw/theme.h"
#include "engine/ui/box_layout.h"
#include "engine/ui/label.h"

namespace engine {

REGISTER_COMPONENT(TemplateSlots);

namespace {

// Blanks between apostrophes part nothing.
std::vector<std::string> SplitLine(std::string_view text) {
  // Starts with one empty word so that back() exists; the empty ones that repeated blanks leave
  // are erased at the end. Apostrophes stay in the word, which is how quoted text is recognised
  // later.
  std::vector<std::string> words(1);
  bool isQuoted = false;
  for (char letter : text) {
    if (letter == '\'') isQuoted = !isQuoted;
    if (letter == ' ' && !isQuoted)
      words.emplace_back();
    else
      words.back() += letter;
  }
  std::erase(words, "");
  return words;
}

void AddWords(LayoutLine& line, std::string_view text, int depth) {
  // Words that stand for each other would recurse without end. Eight nested replacements pass, the
  // ninth throws.
  if (depth > 8) throw FormatError(fmt::format("the theme's words run in a circle at {}", text));
  auto& known = Theme::Current().Words;
  for (auto& word : SplitLine(text)) {
    // The theme is asked first, so its words win even over something that looks like a name or a
    // path.
    if (auto meaning = known.find(word); meaning != known.end()) {
      AddWords(line, meaning->second, depth + 1);
    } else if (!std::isupper(static_cast<unsigned char>(word[0])) || word.find('=') != word.npos) {
      line.words.push_back(word);
    } else if (word.find('/') != word.npos) {
      line.templatePath = word;
    } else if (line.name.empty()) {
      // "Star*5" gives the name "Star" and repeat 5. Without a star, substr up to npos takes the
      // whole word.
      auto star = word.find('*');
      line.name = word.substr(0, star);
      // Only a name written first in the line itself counts, not one that a theme word brought in:
      // "Title left" changes a part, "label Title" does not.
      line.changesPart = depth == 0 && text.starts_with(word);
      if (star != word.npos) line.repeat = static_cast<int>(ReadNumber(word.substr(star + 1)));
    } else {
      throw FormatError(fmt::format("{} has a second name, {}", line.name, word));
    }
  }
}

std::map<std::string, LayoutWordReader, std::less<>>& LayoutWordReaders() {
  // Created on first use, so that registration also works while other files' globals are being
  // initialised.
  static std::map<std::string, LayoutWordReader, std::less<>> readers;
  return readers;
}

// "top-left", "bottom", "center", or fractions such as "0.5,0.8".
glm::vec2 ReadAnchor(std::string_view text) {
  if (auto numbers = Split(text, ','); numbers.size() == 2)
    return {ReadNumber(numbers[0]), ReadNumber(numbers[1])};
  // Starts at the middle, and each side moves one axis: "top" gives (0.5, 1), "top-left" gives (0,
  // 1).
  glm::vec2 anchor(0.5f);
  for (auto& side : Split(text, '-')) {
    if (side == "left" || side == "right")
      anchor.x = side == "right" ? 1 : 0;
    else if (side == "bottom" || side == "top")
      anchor.y = side == "top" ? 1 : 0;
    else if (side != "center")
      throw FormatError(fmt::format("{} is no place", text));
  }
  return anchor;
}

// Does nothing for an object without a LayoutGroup.
void SetFitting(Object& object, int axis, bool fits) {
  if (auto* group = object.Get<LayoutGroup>()) (axis == 0 ? group->fitWidth : group->fitHeight) = fits;
}

// With the anchors at both ends, a sizeDelta of 0 means exactly the parent's size. Fitting goes
// off, or the object's own group would size it by its children.
void StretchOver(Object& object, int axis) {
  auto& rectangle = *object.Rectangle();
  rectangle.anchorMin[axis] = 0;
  rectangle.anchorMax[axis] = 1;
  rectangle.pivot[axis] = 0.5f;
  rectangle.sizeDelta[axis] = rectangle.anchoredPosition[axis] = 0;
  SetFitting(object, axis, false);
}

// Without a BoxItem the size counts as fixed.
bool IsAutomatic(const Object& object, int axis) {
  auto* item = object.Get<BoxItem>();
  return item && item->IsAuto(axis);
}

// An axis of automatic size where nothing places the object: as large as its children or its line of text.
void FitItself(Object& object, int axis) {
  // A label with font size 20 becomes 30 high. Its width, like either axis of an object with
  // neither group nor label, stretches over the parent.
  auto* label = object.Get<Label>();
  if (object.Get<LayoutGroup>())
    SetFitting(object, axis, true);
  else if (label && axis == 1)
    object.Rectangle()->sizeDelta.y = label->fontSize * 1.5f;
  else
    StretchOver(object, axis);
}

}  // namespace

LayoutLine::LayoutLine(std::string_view text) { AddWords(*this, text, 0); }

Object& TemplateSlots::Of(Object& object, Ptr<Object> TemplateSlots::* slot) {
  // A part may itself come from a template with slots, so the search goes on inwards until a slot
  // is empty or names its own object; the latter would otherwise recurse forever.
  auto* slots = object.Get<TemplateSlots>();
  return slots && slots->*slot && slots->*slot != &object ? Of(*(slots->*slot), slot) : object;
}

bool RegisterLayoutWord(std::string name, LayoutWordReader reader) {
  // A second registration of the same name replaces the first.
  LayoutWordReaders()[std::move(name)] = reader;
  return true;
}

LayoutWordReader FindLayoutWord(std::string_view name) {
  auto found = LayoutWordReaders().find(name);
  return found == LayoutWordReaders().end() ? nullptr : found->second;
}

float ReadNumber(std::string_view text) {
  auto number = Value(text).TryDouble();
  if (!number) throw FormatError(fmt::format("\"{}\" is no number", text));
  return static_cast<float>(*number);
}

glm::vec4 ReadSides(std::string_view text) {
  auto numbers = Split(text, ',');
  if (numbers.empty()) return glm::vec4(0);
  if (numbers.size() == 3 || numbers.size() > 4) throw FormatError(fmt::format("{} are no four sides", text));
  glm::vec4 sides;
  // Numbers repeat in turn: "8" gives four eights, "8,4" gives 8, 4, 8, 4. Three would give the
  // bottom the left's value, hence they are refused above.
  for (size_t i = 0; i < 4; ++i) sides[static_cast<int>(i)] = ReadNumber(numbers[i % numbers.size()]);
  return sides;
}

// ── Placement ──

bool Placement::Read(std::string_view word, std::string_view value) {
  // "120x40" is width and height; in "64" front and back are the same number, so it sets both. The
  // word must not be empty.
  if (std::isdigit(static_cast<unsigned char>(word[0]))) {
    auto numbers = Split(word, 'x');
    _size = {ReadNumber(numbers.front()), ReadNumber(numbers.back())};
  } else if (word == "w" || word == "h") {
    // -1 stands for automatic size, and Resize takes every negative number so. The comparison
    // serves as index: 0 for width, 1 for height.
    _size[word == "h"] = value == "auto" ? -1 : ReadNumber(value);
  } else if (word == "x" || word == "y") {
    _offset[word == "y"] = ReadNumber(value);
  } else if (word == "grow") {
    _grow = value.empty() ? 1 : ReadNumber(value);
  } else if (word == "at") {
    _anchor = ReadAnchor(value);
  } else if (word == "fill") {
    _inset = ReadSides(value);
  } else {
    // Lets the caller try the word elsewhere.
    return false;
  }
  return true;
}

void Placement::Apply(Object& object, const Object* parent) const {
  // Comes first, since the steps below read the automatic flags and sizes it sets.
  Resize(object);
  auto* group = parent ? parent->Get<LayoutGroup>() : nullptr;
  auto* element = object.Get<LayoutElement>();
  // `fill` wins over `at`. With neither, an object that is already ignored by the group keeps the
  // place its template gave it.
  if (_inset) {
    Fill(object);
  } else if (_anchor) {
    Pin(object);
  } else if (!element || !element->ignored) {
    auto* box = dynamic_cast<const BoxLayout*>(group);
    // What is to grow in a box does so whatever size its template has.
    if (int axis = box && box->vertical; box && _grow && !_size[static_cast<size_t>(axis)])
      object.Get<BoxItem>()->SetAuto(axis, true);
    // An automatic axis stretches where no group is above. Boxes and grids get the say over the
    // size, so the object's own fitting is off; under other groups it fits itself.
    for (int axis : {0, 1}) {
      if (!IsAutomatic(object, axis)) continue;
      if (!group)
        StretchOver(object, axis);
      else if (box || dynamic_cast<const GridLayoutGroup*>(group))
        SetFitting(object, axis, false);
      else
        FitItself(object, axis);
    }
  }
  // Keeps the parent's group from placing what was just filled or pinned.
  if (_inset || _anchor) object.GetOrAdd<LayoutElement>().ignored = true;
  // Added last, because Fill and Pin overwrite the position.
  object.Rectangle()->anchoredPosition += _offset;
}

void Placement::Resize(Object& object) const {
  auto& rectangle = object.GetOrAdd<Rectangle>();
  // Growing and automatic size are kept in a BoxItem, which Apply also relies on when `grow` is
  // given. A new one starts with both axes fixed, so an axis the line doesn't mention keeps its
  // size.
  if (!object.Get<BoxItem>() && (_grow || _size[0] == -1 || _size[1] == -1)) {
    auto& item = object.Add<BoxItem>();
    item.autoWidth = item.autoHeight = false;
  }
  auto* item = object.Get<BoxItem>();
  if (_grow) item->grow = *_grow;
  for (int axis : {0, 1}) {
    auto size = _size[static_cast<size_t>(axis)];
    if (!size) continue;
    if (item) item->SetAuto(axis, *size < 0);
    if (*size < 0) continue;
    // On a stretched axis sizeDelta would be added to the parent's size. Drawing both anchors
    // together at the pivot makes it the size itself.
    if (rectangle.anchorMin[axis] != rectangle.anchorMax[axis])
      rectangle.anchorMin[axis] = rectangle.anchorMax[axis] = rectangle.pivot[axis];
    rectangle.sizeDelta[axis] = *size;
    SetFitting(object, axis, false);
  }
}

void Placement::Fill(Object& object) const {
  for (int axis : {0, 1}) StretchOver(object, axis);
  // The order is left, top, right, bottom, while corners are (left, bottom) and (right, top), the
  // latter counted inwards. "8,4,8,0" gives (8, 0) and (-8, -4).
  object.Rectangle()->SetOffsetMin({(*_inset)[0], (*_inset)[3]});
  object.Rectangle()->SetOffsetMax({-(*_inset)[2], -(*_inset)[1]});
}

// At the middle of an edge, something of automatic size reaches along that edge.
void Placement::Pin(Object& object) const {
  auto& rectangle = *object.Rectangle();
  auto anchor = *_anchor;
  rectangle.anchorMin = rectangle.anchorMax = rectangle.pivot = anchor;
  rectangle.anchoredPosition = glm::vec2(0);
  for (int axis : {0, 1}) {
    bool isAtEdge = anchor[axis] == 0 || anchor[axis] == 1;
    if (!IsAutomatic(object, axis)) {
      // The pivot returns to the middle, and half the size makes up for it at an edge: 100 wide at
      // the left moves by 50, at the right by -50.
      rectangle.pivot[axis] = 0.5f;
      if (isAtEdge) rectangle.anchoredPosition[axis] = (0.5f - anchor[axis]) * rectangle.sizeDelta[axis];
    } else if (anchor[axis] == 0.5f && (anchor[1 - axis] == 0 || anchor[1 - axis] == 1)) {
      StretchOver(object, axis);
    } else {
      // At an edge the pivot stays there, so the object extends inwards whatever size it gets.
      if (!isAtEdge) rectangle.pivot[axis] = 0.5f;
      FitItself(object, axis);
    }
  }
}

}  // namespace engine
