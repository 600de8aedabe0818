#pragma once

#include "engine/anim/tween.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas_group.h"
#include "framework/presentation/list/layout_group_list_view.h"
#include "framework/upward.h"

namespace Tarsel {

// A row whose button folds open what is below it.
template <class TData, class TContext = Unit>
class ToggleSlideListItemView : public ListItemViewBase<TData, TContext> {
  COMPONENT_BASE(ToggleSlideListItemView, ListItemViewBase<TData, TContext>)
  SETTINGS((Ptr<VerticalLayoutGroup>, _extendLayoutGroup),  // what opens
           (Ptr<Button>, _button),                          // what is always seen
           (float, _animationTime, 0.2f),                   // seconds
           (std::vector<Ptr<Object>>, _openActivateList),   // shown while it is open
           (std::vector<Ptr<Object>>, _closeActivateList),  // shown while it is closed
           (Ptr<CanvasGroup>, _extendRootcanvasGroup))      // fades with it
 public:
  Rectangle& RectTransform() const { return this->Place(); }
  Stream<Unit> OnClick() const { return _button->Clicks(); }
  // Open, or about to be.
  bool IsOpend() const { return _isOpend; }

  // Before it opens: time to fill it. After it has closed.
  virtual Task<> OnOpened() { return Task<>::FromResult(); }
  virtual Task<> OnClosed() { return Task<>::FromResult(); }

  // A tap on the way turns round; the first way then ends with Cancelled.
  Task<> ToggleAnimationAsync() { return _isOpend ? CloseAnimationAsync() : OpenAnimationAsync(); }

  Task<> OpenAnimationAsync() {
    _isOpend = true;
    Extension().Host().SetActive(true);
    ActivateObject(true);
    co_await NextFrame();
    if (!this->Alive() || !_isOpend) throw Cancelled();
    Fade(1);
    co_await Resize(GetContentHeight());
  }

  Task<> CloseAnimationAsync() {
    _isOpend = false;
    ActivateObject(false);
    Fade(0);
    co_await Resize(_button->Host().Rectangle()->Height());
    Extension().Host().SetActive(false);
  }

 protected:
  // Of the whole row when it is open.
  virtual float GetContentHeight() const {
    auto children = Extension().Host().Children();
    if (children.empty()) return Extension().Height();
    float height = _extendLayoutGroup->spacing * static_cast<float>(children.size() - 1);
    for (auto& child : children)
      if (child->ActiveSelf() && child->Rectangle()) height += child->Rectangle()->Height();
    return height;
  }

  void OnCreated() override {
    Extension().Host().SetActive(false);
    this->Place().SetSize(_button->Host().Rectangle()->Size());
    if (_extendRootcanvasGroup) _extendRootcanvasGroup->alpha = 0;
    ActivateObject(false);
  }
  using ListItemViewBase<TData, TContext>::OnCreated;

 private:
  Rectangle& Extension() const { return *_extendLayoutGroup->Host().Rectangle(); }

  void ActivateObject(bool isOpen) const {
    for (auto& part : _closeActivateList)
      if (part) part->SetActive(!isOpen);
    for (auto& part : _openActivateList)
      if (part) part->SetActive(isOpen);
  }

  void Fade(float alpha) const {
    if (!_extendRootcanvasGroup) return;
    Tween::KillAll(*_extendRootcanvasGroup);
    Tween::To(*_extendRootcanvasGroup, &CanvasGroup::alpha, alpha, _animationTime).Forget();
  }

  Task<> Resize(float height) {
    _resize.Kill();
    auto& row = this->Place();
    _resize = Tween::To(
        row, [&row] { return row.Height(); }, [&row](float now) { row.SetHeight(now); }, height,
        _animationTime);
    return _resize.GetTask();
  }

  bool _isOpend = false;
  Tween _resize;
};

// A list of such rows. They open and close independently of each other, and it scrolls an opening one into
// sight.
template <class TView, class TData, class TContext = Unit>
class ToggleSlideListView : public LayoutGroupListView<TView, TData, TContext> {
  COMPONENT_BASE(ToggleSlideListView, LayoutGroupListView<TView, TData, TContext>)
 public:
  void SetList(std::vector<TData> dataList) override {
    Super::SetList(std::move(dataList));
    for (auto& row : this->_rows)
      row.view->OnClick()
          .Subscribe([this, view = row.view] {
            PlaySoundEffect("Touch");
            ToggleAnimationAsync(view).Forget();
          })
          .AddTo(*row.view);
  }

 private:
  Task<> ToggleAnimationAsync(Ptr<TView> view) {
    if (view->IsOpend()) {
      co_await view->CloseAnimationAsync();
      co_await view->OnClosed();
      co_return;
    }
    co_await view->OnOpened();
    co_await NextFrame();
    if (!view) co_return;
    ScopedSubscription following =
        EveryLateFrame().Subscribe([this, view] { UpdateOpenScrollPosition(*view); }).AddTo(*view);
    co_await view->OpenAnimationAsync();
    co_await NextFrame();  // until its last size has been followed
  }

  // Its lower edge and the gap after it stay in the viewport.
  void UpdateOpenScrollPosition(const TView& view) {
    LayoutGroup::RebuildNow(this->_content->Host());
    auto* column = dynamic_cast<VerticalLayoutGroup*>(this->_content.Get());
    float space = column ? column->spacing + static_cast<float>(column->padding.bottom) : 0;
    auto& content = *this->_content->Host().Rectangle();
    auto& row = view.RectTransform();
    float lowerEdge = row.anchoredPosition.y + row.LocalBox().min.y - space;
    float seenEnd = content.anchoredPosition.y + this->_viewPort->Height();
    float overflow = std::min(-lowerEdge, content.Height()) - seenEnd;
    if (overflow > 0) content.anchoredPosition.y += overflow;
  }
};

}  // namespace Tarsel
