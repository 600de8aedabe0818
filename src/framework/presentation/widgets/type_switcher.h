#pragma once

namespace Tarsel {

// Something with several prepared looks, by number. A look that tells yes from no has 0 for yes.
class TypeSwitcher {
 public:
  virtual void Active(int id) = 0;

 protected:
  ~TypeSwitcher() = default;
};

}  // namespace Tarsel
