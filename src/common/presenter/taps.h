#pragma once

#include <functional>

#include "engine/core/stream.h"
#include "framework/presentation/widgets/button_of.h"

// Binds taps to a handler, which is a member function or a lambda:
//
//   OnTap(_buyButton, this, &PopupShop::BuyAsync);
//   OnTap(row._button, this, [this, mail] { return ReadAsync(mail); });
//   OnTap(_view->OnClickStage, this, &ScFloorsPresenter::EnterAsync);
//
// While the task that a handler returns runs, further taps do nothing. The binding ends with the owner.
namespace Korvane {
namespace tapping {

// Runs a handler unless its last task still does.
class Guard {
 public:
  // `start` gives a task that was never started for a handler that has ended already. Where a slow reply finds
  // the owner's screen gone, the handler just ends.
  void Run(Ptr<Living> owner, std::function<Task<>()> start);

 private:
  std::shared_ptr<bool> _isBusy = std::make_shared<bool>(false);
};

void Bind(Button& button, Living& owner, std::function<Task<>()> start);

template <class T>
Task<> WithoutResult(Task<T> task) {
  co_await task;
}

template <class Handler, class... Args>
Task<> Invoke(Handler& handler, Args&... args) {
  using Result = std::invoke_result_t<Handler&, Args&...>;
  if constexpr (std::is_same_v<Result, Task<>>) {
    return std::invoke(handler, args...);
  } else if constexpr (requires { typename Result::promise_type; }) {
    return WithoutResult(std::invoke(handler, args...));
  } else {
    std::invoke(handler, args...);
    return {};
  }
}

// A member function gets its object; a handler that takes the value gets that.
template <class Owner, class Handler, class Value>
Task<> Start(Owner* owner, Handler& handler, const Value& value) {
  if constexpr (!std::is_member_function_pointer_v<Handler>) {
    if constexpr (std::is_invocable_v<Handler&>)
      return Invoke(handler);
    else
      return Invoke(handler, value);
  } else if constexpr (std::is_invocable_v<Handler&, Owner*>) {
    return Invoke(handler, owner);
  } else {
    return Invoke(handler, owner, value);
  }
}

template <class Source>
concept TapStream = requires(const Source& source) { source.Subscribe([] {}); };

template <class T>
Stream<T> AsStream(const Stream<T>& stream) {
  return stream;
}
template <class T>
Stream<T> AsStream(const Subject<T>& subject) {
  return subject;
}

}  // namespace tapping

// A button of any kind, or an icon, with the sound of a touch. It has one such handler: binding it again, as
// a refilled slot or a recycled row does, replaces the last. A missing button is left out.
template <class AnyButton, class Owner, class Handler>
  requires(!tapping::TapStream<AnyButton>)
void OnTap(const AnyButton& button, Owner* owner, Handler handler) {
  if (auto* plain = ButtonOf(button))
    tapping::Bind(*plain, *owner,
                  [owner, handler]() mutable { return tapping::Start(owner, handler, Unit()); });
}

// The taps that a view passes on as a stream or subject.
template <tapping::TapStream Source, class Owner, class Handler>
void OnTap(const Source& taps, Owner* owner, Handler handler) {
  auto stream = tapping::AsStream(taps);
  using Value = typename decltype(stream)::Value;
  stream
      .Subscribe([owner, handler, guard = tapping::Guard()](const Value& value) mutable {
        guard.Run(owner, [owner, handler, value]() mutable { return tapping::Start(owner, handler, value); });
      })
      .AddTo(*owner);
}

// Awaited last by a handler that pays without a question and leaves its button where it is: after a quick reply the
// second of a double tap must not pay again.
Task<> OutlastDoubleTap();

// Takes its handler away.
void IgnoreTaps(Button* button);

}  // namespace Korvane
