#pragma once

#include <cstddef>
#include <memory>
#include <string_view>
#include <type_traits>
#include <utility>

#include "engine/core/errors.h"
#include "engine/core/recycled.h"
#include "engine/reflect/type.h"

namespace engine {

class Living;
class Subscriptions;

namespace detail {
// Outlasts its object for as long as handles look at it.
struct Life : Recycled {
  Living* object;
  int keeps = 0;
  int handles = 0;
  bool alive = true;
};
[[noreturn, gnu::cold]] void ThrowMissing(std::string_view type);
}  // namespace detail

// Base of everything in the object tree. Two things hold on to it:
//
//   Ptr<T>   a handle that reads as null from the moment the object is destroyed;
//   Keep<T>  keeps the memory, so that code still running in a destroyed object is safe.
class Living : public Recycled {
 public:
  Living();
  Living(const Living&) = delete;
  Living& operator=(const Living&) = delete;
  virtual ~Living();

  // False once destroyed, even while its memory is kept.
  bool Alive() const { return _life->alive; }

  // Whether a Keep holds the memory; false for one on the stack.
  bool IsKept() const { return _life->keeps > 0; }

  // Subscriptions that end when this is destroyed.
  Subscriptions& Ties();

  // How many exist, for leak checks.
  static int Count();

 protected:
  // All handles read as null from now on, and the ties end.
  void Die();

 private:
  template <class T>
  friend class Ptr;
  template <class T>
  friend class Keep;

  detail::Life* _life;
  std::unique_ptr<Subscriptions> _ties;
};

template <class T>
class Keep;

template <class T>
class Ptr {
 public:
  Ptr() = default;
  Ptr(std::nullptr_t) {}
  Ptr(T* object) { Set(object); }
  Ptr(T& object) { Set(&object); }
  Ptr(const Keep<T>& object) { Set(object.Get()); }
  Ptr(const Ptr& other) : _object(other._object), _life(other._life) { Hold(); }
  Ptr(Ptr&& other) noexcept
      : _object(std::exchange(other._object, nullptr)), _life(std::exchange(other._life, nullptr)) {}
  template <class U>
    requires std::is_convertible_v<U*, T*>
  Ptr(const Ptr<U>& other) : _object(other._object), _life(other._life) {
    Hold();
  }
  ~Ptr() { Release(); }
  Ptr& operator=(Ptr other) noexcept {
    std::swap(_object, other._object);
    std::swap(_life, other._life);
    return *this;
  }

  T* Get() const { return _life && _life->alive ? _object : nullptr; }
  explicit operator bool() const { return Get() != nullptr; }
  // Throws MissingObject where there is none, which ends only the running task or handler.
  T* operator->() const {
    if (!_life || !_life->alive) detail::ThrowMissing(PlainNameOf<T>());
    return _object;
  }
  T& operator*() const { return *operator->(); }

  template <class U>
  friend bool operator==(const Ptr& a, const Ptr<U>& b) {
    return a.Get() == b.Get();
  }
  friend bool operator==(const Ptr& a, const T* b) { return b ? a._object == b && a._life->alive : !a; }
  friend bool operator==(const Ptr& a, std::nullptr_t) { return a.Get() == nullptr; }

  // As a setting in a template: refers to an object, or to the component of this class on it.
  static void DescribeReference(Type& type);

 private:
  template <class U>
  friend class Ptr;

  void Set(T* object) {
    if (!object) return;
    _object = object;
    if constexpr (std::is_base_of_v<Living, T>)
      _life = object->_life;
    else  // an interface of a component
      _life = dynamic_cast<Living&>(*object)._life;
    Hold();
  }
  void Hold() {
    if (_life) ++_life->handles;
  }
  void Release() {
    if (_life && --_life->handles == 0 && !_life->object) delete _life;
  }

  T* _object = nullptr;
  detail::Life* _life = nullptr;
};

template <class T>
class Keep {
 public:
  Keep() = default;
  Keep(T* object) : _object(object) { Hold(); }
  Keep(const Keep& other) : _object(other._object) { Hold(); }
  Keep(Keep&& other) noexcept : _object(std::exchange(other._object, nullptr)) {}
  ~Keep() { Release(); }
  Keep& operator=(Keep other) noexcept {
    std::swap(_object, other._object);
    return *this;
  }

  T* Get() const { return _object; }
  T* operator->() const { return _object; }
  T& operator*() const { return *_object; }
  explicit operator bool() const { return _object != nullptr; }

 private:
  void Hold() {
    if (_object) ++static_cast<Living*>(_object)->_life->keeps;
  }
  void Release() {
    if (_object && --static_cast<Living*>(_object)->_life->keeps == 0) delete static_cast<Living*>(_object);
  }

  T* _object = nullptr;
};

}  // namespace engine
