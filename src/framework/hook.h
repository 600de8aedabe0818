#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "framework/framework.h"

namespace Tarsel {

class HookBase {
 public:
  std::string_view Name() const { return _name; }
  bool IsSet() const { return _isSet; }

  // The names of those that nobody has set.
  static std::vector<std::string_view> Unset();
  // From now on the call of an unset hook is an error. The game says so once it has set them all.
  static void RequireAll();

 protected:
  explicit HookBase(std::string_view name);
  void CheckCall() const;
  bool _isSet = false;

 private:
  std::string_view _name;
};

// What a layer asks of one above it. That layer sets it in its hooks.cpp, the battle in battle_answers.cpp.
// The stand-in answers only in programs that end below that layer: the packer, the server, tests.
template <class Signature>
class Hook;

template <class Result, class... Args>
class Hook<Result(Args...)> : public HookBase {
 public:
  using Function = std::function<Result(Args...)>;

  Hook(std::string_view name, Function standIn) : HookBase(name), _function(std::move(standIn)) {}
  Hook& operator=(Function function) {
    _function = std::move(function);
    _isSet = true;
    return *this;
  }
  Result operator()(Args... args) const {
    CheckCall();
    return _function(std::forward<Args>(args)...);
  }

 private:
  Function _function;
};

}  // namespace Tarsel
