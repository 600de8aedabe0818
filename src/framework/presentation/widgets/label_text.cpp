/*
 * Registers the text components and sets both parts of an alignment on the label that Shown picks.
 */
#include "framework/presentation/widgets/label_text.h"

namespace Tarsel {

REGISTER_COMPONENT(TextBase);
REGISTER_COMPONENT(MeshLabelText);
REGISTER_COMPONENT(BasicLabelText);

void BasicLabelText::SetAlignment(Anchor anchor) {
  Shown().align = anchor.align;
  Shown().verticalAlign = anchor.verticalAlign;
}

}  // namespace Tarsel
