#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/core/log.h"
#include "engine/core/subscription.h"
#include "engine/core/task.h"

namespace engine {

// The value of streams that only say "now".
struct Unit {
  friend bool operator==(Unit, Unit) { return true; }
};

template <class T>
class Stream;

namespace detail {

template <class T>
struct Observer {
  Callback<void(const T&)> next;
  Callback<void()> completed;
};

// The subscribers of one source, called in order of subscription.
template <class T>
class Subscribers {
 public:
  ~Subscribers() { Complete(); }

  Subscription Add(Observer<T> observer) {
    if (_completed) {
      if (observer.completed) observer.completed();
      return {};
    }
    auto* member = new Member(this, std::move(observer));
    _members.emplace_back(member);
    ++_active;
    return Subscription(member);
  }

  // Subscribers added meanwhile miss this value, those ended meanwhile are not called, and one that fails
  // does not keep it from the others.
  void Publish(const T& value) {
    if (_members.empty()) return;
    ++_publishing;
    for (size_t i = 0, count = _members.size(); i < count && i < _members.size(); ++i) {
      auto* member = _members[i].state;
      if (!member->Active()) continue;
      Subscription keep(member);
      try {
        member->observer.next(value);
      } catch (...) {
        ReportError(std::current_exception(), "subscriber");
      }
    }
    --_publishing;
    Tidy();
  }

  void Complete() {
    if (std::exchange(_completed, true)) return;
    ++_publishing;  // so that none moves up and is passed over
    for (size_t i = 0; i < _members.size(); ++i) {
      Subscription keep(_members[i].state);
      if (!keep.Active()) continue;
      auto completed = _members[i].state->observer.completed;
      keep.Dispose();
      if (completed) completed();
    }
    --_publishing;
    Tidy();
  }

  size_t Count() const { return _active; }
  bool Completed() const { return _completed; }

 private:
  struct Member final : SubscriptionState {
    Member(Subscribers* o, Observer<T> obs) : owner(o), observer(std::move(obs)) {}
    void OnEnd() override { owner->OnMemberEnd(*this); }
    Subscribers* owner;
    Observer<T> observer;
  };
  struct Entry {
    explicit Entry(Member* member) : state(member), hold(member) {}
    Member* state;
    Subscription hold;
  };

  // Its captures go as soon as no subscriber runs, though somebody may still hold the subscription. That may
  // end further ones, or all of this.
  void OnMemberEnd(Member& member) {
    --_active;
    _ended.emplace_back(&member);
    Tidy();
  }
  void Tidy() {
    if (_ended.empty() || _publishing > 0) return;
    auto ended = std::exchange(_ended, {});
    // Not swept whenever a member ends: in a long list that would take longer than passing over them.
    if (_members.size() > 2 * _active)
      std::erase_if(_members, [](auto& entry) { return !entry.state->Active(); });
    for (auto& entry : ended) entry.state->observer = {};
  }

  RecycledVector<Entry> _members;
  RecycledVector<Entry> _ended;  // and still with their captures
  size_t _active = 0;
  int _publishing = 0;
  bool _completed = false;
};

// Resumes a coroutine in the next task phase, unless it is gone by then.
class DeferredResume : public ListNode {
 public:
  void Queue(std::coroutine_handle<> waiting);
  void Resume() {
    Unlink();
    _waiting.resume();
  }

 private:
  std::coroutine_handle<> _waiting;
};

// Waits for a stream's next value. Ends with Cancelled when the stream or the waiting object is gone.
template <class T>
class NextAwaiter {
 public:
  explicit NextAwaiter(Stream<T> stream) : _stream(std::move(stream)) {}
  ~NextAwaiter() {
    _subscription.Dispose();
    _ownerEnd.Dispose();
  }
  bool await_ready() const { return false; }
  template <class Promise>
  bool await_suspend(std::coroutine_handle<Promise> waiting);
  T await_resume() {
    if (!_value) throw Cancelled();
    return std::move(*_value);
  }

 private:
  void End(std::optional<T> value);
  Stream<T> _stream;
  std::optional<T> _value;
  std::coroutine_handle<> _waiting;
  Subscription _subscription, _ownerEnd;
  DeferredResume _resume;
  bool _subscribing = false;
  bool _ended = false;
};

}  // namespace detail

// Values that come over time. Subscribers are called at once, inside the publishing call.
//
//   button->Clicks().Filter([this](Unit) { return _ready; }).Subscribe([this] { Buy(); }).AddTo(*this);
template <class T>
class Stream {
 public:
  using Value = T;
  using Source = Callback<Subscription(detail::Observer<T>)>;

  // Never says anything.
  Stream() : _source([](detail::Observer<T>) { return Subscription(); }) {}
  explicit Stream(Source source) : _source(std::move(source)) {}

  // `next` takes the value, or nothing. `completed` is called when no further value can come.
  template <class F>
  Subscription Subscribe(F next, Callback<void()> completed = {}) const {
    if constexpr (std::is_invocable_v<F&, const T&>)
      return _source({std::move(next), std::move(completed)});
    else
      return _source({[next = std::move(next)](const T&) mutable { next(); }, std::move(completed)});
  }

  template <class F>
  Stream Filter(F accept) const {
    return Stream([source = _source, accept](detail::Observer<T> to) {
      return source({[accept, next = std::move(to.next)](const T& value) {
                       if (accept(value)) next(value);
                     },
                     std::move(to.completed)});
    });
  }

  // Repeated results are passed on.
  template <class F>
  auto Map(F convert) const {
    using Result = std::decay_t<std::invoke_result_t<F, const T&>>;
    return Stream<Result>([source = _source, convert](detail::Observer<Result> to) {
      return source({[convert, next = std::move(to.next)](const T& value) { next(convert(value)); },
                     std::move(to.completed)});
    });
  }
  Stream<Unit> AsUnit() const {
    return Map([](const T&) { return Unit(); });
  }

  // Values of both; completes when both have.
  Stream Merge(Stream other) const {
    return Stream([a = _source, b = other._source](detail::Observer<T> observer) {
      struct Joined {
        detail::Observer<T> to;
        int open = 2;
      };
      auto joined = MakeRecycled<Joined>(Joined{std::move(observer)});
      auto next = [joined](const T& value) { joined->to.next(value); };
      auto completed = [joined] {
        if (--joined->open == 0 && joined->to.completed) joined->to.completed();
      };
      auto first = a({next, completed});
      auto second = b({next, completed});
      return Subscription::FromAction([first, second]() mutable {
        first.Dispose();
        second.Dispose();
      });
    });
  }

  Stream Skip(int count) const {
    return Stream([source = _source, count](detail::Observer<T> to) {
      return source({[left = count, next = std::move(to.next)](const T& value) mutable {
                       if (left > 0)
                         --left;
                       else
                         next(value);
                     },
                     std::move(to.completed)});
    });
  }

  // Completes at the first value that `accept` refuses, without passing it on.
  template <class F>
  Stream TakeWhile(F accept) const {
    return Until([accept](const T& value, auto& pass) {
      if (!accept(value)) return false;
      pass(value);
      return true;
    });
  }

  // Completes after so many values.
  Stream Take(int count) const {
    return Stream([source = _source, count](detail::Observer<T> to) {
      return Stream(source)
          .Until([left = count](const T& value, auto& pass) mutable {
            pass(value);
            return --left > 0;
          })
          ._source(std::move(to));
    });
  }
  Stream First() const { return Take(1); }

  // Non-overlapping: (1st, 2nd), (3rd, 4th), …
  Stream<std::pair<T, T>> Pairs() const {
    return Stream<std::pair<T, T>>([source = _source](detail::Observer<std::pair<T, T>> to) {
      return source({[held = std::optional<T>(), next = std::move(to.next)](const T& value) mutable {
                       if (!held) {
                         held = value;
                         return;
                       }
                       std::pair<T, T> pair(std::move(*held), value);
                       held.reset();
                       next(pair);
                     },
                     std::move(to.completed)});
    });
  }

  // Waits for the next value; throws Cancelled when the stream or the waiting object is gone.
  auto Next() const { return detail::NextAwaiter<T>(*this); }

 private:
  template <class>
  friend class Stream;

  // Passes values to `step` for as long as it returns true.
  template <class Step>
  Stream Until(Step step) const {
    return Stream([source = _source, step](detail::Observer<T> to) {
      struct Run {
        Step step;
        detail::Observer<T> to;
        Subscription subscription;
        bool over = false;
        void End() {
          if (std::exchange(over, true)) return;
          subscription.Dispose();
          if (to.completed) to.completed();
        }
      };
      auto run = MakeRecycled<Run>(Run{step, std::move(to), {}, false});
      auto subscription = source({[run](const T& value) {
                                    if (run->over) return;
                                    if (!run->step(value, run->to.next)) run->End();
                                  },
                                  [run] { run->End(); }});
      // The source may have ended it during the subscribing call already.
      if (run->over)
        subscription.Dispose();
      else
        run->subscription = subscription;
      return subscription;
    });
  }

  Source _source;
};

// A stream that code publishes to. Copies share their subscribers. When the last is gone, the stream
// completes.
template <class T = Unit>
class Subject {
 public:
  Subject() = default;
  Subject(const Subject& other) : _subscribers(other.Shared()) {}
  Subject& operator=(const Subject& other) {
    _subscribers = other.Shared();
    return *this;
  }

  void Publish(const T& value = T()) const {
    if (auto subscribers = _subscribers) subscribers->Publish(value);
  }
  // No value comes after this.
  void Complete() const {
    auto subscribers = Shared();
    subscribers->Complete();
  }

  template <class F>
  Subscription Subscribe(F next, Callback<void()> completed = {}) const {
    return AsStream().Subscribe(std::move(next), std::move(completed));
  }
  bool HasSubscribers() const { return _subscribers && _subscribers->Count() > 0; }

  Stream<T> AsStream() const {
    return Stream<T>([subscribers = std::weak_ptr(Shared())](detail::Observer<T> observer) {
      if (auto alive = subscribers.lock()) return alive->Add(std::move(observer));
      if (observer.completed) observer.completed();
      return Subscription();
    });
  }
  operator Stream<T>() const { return AsStream(); }
  auto Next() const { return AsStream().Next(); }

 private:
  const std::shared_ptr<detail::Subscribers<T>>& Shared() const {
    if (!_subscribers) _subscribers = MakeRecycled<detail::Subscribers<T>>();
    return _subscribers;
  }
  mutable std::shared_ptr<detail::Subscribers<T>> _subscribers;
};

// A value that tells its changes. Each subscriber gets the current value first.
template <class T>
class Property {
 public:
  Property() = default;
  explicit Property(T value) : _value(std::move(value)) {}

  const T& Value() const { return _value; }
  operator const T&() const { return _value; }

  // Publishes only a real change.
  void Set(T value) {
    if (value == _value) return;
    SetAndPublish(std::move(value));
  }
  Property& operator=(T value) {
    Set(std::move(value));
    return *this;
  }
  void SetAndPublish(T value) {
    _value = std::move(value);
    _changes.Publish(T(_value));
  }
  void SetSilently(T value) { _value = std::move(value); }

  template <class F>
  Subscription Subscribe(F next, Callback<void()> completed = {}) const {
    return AsStream().Subscribe(std::move(next), std::move(completed));
  }
  // The current value, then each change. The property must exist when someone subscribes.
  Stream<T> AsStream() const {
    return Stream<T>([this, changes = _changes.AsStream()](detail::Observer<T> observer) {
      observer.next(T(_value));
      return changes.Subscribe(std::move(observer.next), std::move(observer.completed));
    });
  }
  // Without the current value.
  Stream<T> Changes() const { return _changes.AsStream(); }

 private:
  T _value{};
  Subject<T> _changes;
};

// Delivers one result, when it is there, also to those who ask later.
template <class T = Unit>
class OneShot {
 public:
  bool Done() const { return _shared->value.has_value(); }
  const std::optional<T>& Result() const { return _shared->value; }

  void Set(T value = T()) const {
    if (Done()) return;
    auto shared = _shared;
    shared->value = std::move(value);
    shared->subject.Publish(*shared->value);
    shared->subject.Complete();
  }
  template <class F>
  Subscription Subscribe(F next, Callback<void()> completed = {}) const {
    return AsStream().Subscribe(std::move(next), std::move(completed));
  }
  Stream<T> AsStream() const {
    return Stream<T>([shared = _shared](detail::Observer<T> observer) {
      if (!shared->value)
        return shared->subject.Subscribe(std::move(observer.next), std::move(observer.completed));
      observer.next(*shared->value);
      if (observer.completed) observer.completed();
      return Subscription();
    });
  }

 private:
  struct Shared {
    std::optional<T> value;
    Subject<T> subject;
  };
  std::shared_ptr<Shared> _shared = MakeRecycled<Shared>();
};

namespace detail {

template <class T>
template <class Promise>
bool NextAwaiter<T>::await_suspend(std::coroutine_handle<Promise> waiting) {
  _subscribing = true;
  _subscription = _stream.Subscribe([this](const T& value) { End(value); }, [this] { End(std::nullopt); });
  _subscribing = false;
  if (_ended) return false;
  _waiting = waiting;
  if constexpr (requires { waiting.promise().Owner(); }) {
    if (waiting.promise().HasOwner())
      if (auto* owner = waiting.promise().Owner().Get())
        _ownerEnd = Subscription::FromAction([this] { End(std::nullopt); }).AddTo(*owner);
  }
  return true;
}

template <class T>
void NextAwaiter<T>::End(std::optional<T> value) {
  if (std::exchange(_ended, true)) return;
  _value = std::move(value);
  _subscription.Dispose();
  if (_subscribing) return;
  if (_value) {
    _waiting.resume();
    return;
  }
  // Unwinding a coroutine inside a destructor would be unsafe.
  _resume.Queue(_waiting);
}

}  // namespace detail

}  // namespace engine
