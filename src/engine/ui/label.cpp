#include "engine/ui/label.h"

namespace engine {

REGISTER_COMPONENT(Label);

struct Label::Layout {};

Label::Label() = default;
Label::~Label() = default;

glm::vec2 Label::Measure(std::string_view, float) const { return glm::vec2(0); }
glm::vec2 Label::PreferredSize() const { return Measure(text, 0); }
int Label::CharacterCount() const { return 0; }
std::string Label::PlainText() const { return text; }
void Label::Draw(Painter& painter) {}

}  // namespace engine
