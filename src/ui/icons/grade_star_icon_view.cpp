/*
 * Fills as many stars as the grade says: of 5 stars, grade 3 fills the first three and returns
 * false, grade 5 returns true.
 */
#include "ui/icons/grade_star_icon_view.h"

namespace Korvane {

REGISTER_COMPONENT(GradeStarIconView);

bool GradeStarIconView::Initialize(int grade) {
  int count = static_cast<int>(_stars.size());
  for (int i = 0; i < count; ++i) {
    auto& star = _stars[static_cast<size_t>(i)];
    if (!star) continue;
    if (_star_Image.size() < 2)
      star->Host().SetActive(i < grade);
    else
      star->sprite = _star_Image[i < grade ? 0 : 1];
  }
  return grade >= count;
}

}  // namespace Korvane
