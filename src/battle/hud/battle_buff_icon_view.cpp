/*
 * Shows a row of icons for timed effects, one per effect type, up to a limit. SetIconAsync makes
 * an icon or restarts the one already there, and the icon's OnComplete leads to EndIcon, which
 * removes it and lets a hidden one take its place. Those beyond the limit stay in `_iconDict` but
 * inactive, and a plus sign shows that there are more. `_iconDict` and `_limit` are what all these
 * steps go by.
 */
#include "battle/hud/battle_buff_icon_view.h"

#include "battle/room/battle_time.h"
#include "data/skills/data_time_effect.h"
#include "engine/core/text.h"
#include "engine/templates/template.h"
#include "master/config_masters.h"
#include "ui/image/flicker_image.h"
#include "ui/kit/parts.h"

namespace Korvane {

REGISTER_COMPONENT(BattleBuffIconView);

namespace {

constexpr float flickerSeconds = 2;

// As the effect does while time stands still for its side.
void RestWith(E_Team side, FlickerImage& icon) {
  EveryFrame()
      .Subscribe([&icon, side, rests = false]() mutable {
        // Stops the icon in each frame in which its side's time scale is 0. `rests` makes the
        // restart happen once, in the first frame after that: with an `_easeDuration` of 10 and a
        // Value of 4 it goes on with 6.
        bool isHeld = BattleTime::GetTimeScale(side) == 0;
        if (isHeld)
          icon.Stop();
        else if (rests)
          icon.SetTimer(icon._easeDuration - icon.Value());
        rests = isHeld;
      })
      .AddTo(icon);
}

}  // namespace

Task<> BattleBuffIconView::InitializeAsync() {
  // These are the originals that MakeIcon copies, so they are not shown themselves.
  for (auto& original : {_iconBase, _iconBuffBase, _iconDebuffBase}) Ui::Hide(original);
  Ui::Hide(_plus);
  return Task<>::FromResult();
}

Task<> BattleBuffIconView::SetIconAsync(Shared<DataTimeEffect> effect, bool isHero) {
  const auto& row = *effect->Master;
  // Type and parameter together form the key, so the same type with another parameter gets its own
  // icon.
  return SetIconAsync(row.Icon, row.IconType, row.SkillType + row.SkillTypeParam, row.Time, isHero);
}

Task<> BattleBuffIconView::SetIconAsync(std::string iconName, std::string iconType, std::string effectType,
                                        float duration, bool isHero) {
  // An effect that is applied again restarts its icon's timer. An entry whose icon has gone counts
  // as missing and is made anew.
  if (auto shown = _iconDict.find(effectType); shown != _iconDict.end() && shown->second) {
    shown->second->Set(duration, flickerSeconds);
    co_return;
  }
  if (iconName.empty() || iconType.empty()) co_return;
  _limit = GlobalConfigMaster::GetInt(isHero ? "DisplayCharacterBuff" : "DisplayBossBuff", 4);
  auto* image = MakeIcon(ToLower(iconType), isHero);
  if (!image) co_return;
  Ptr<FlickerImage> icon = image->GetOrAdd<FlickerImage>();
  icon->Initialize();
  // Entered before the picture is loaded, so a second call for the same effect meanwhile finds
  // this icon and makes no other.
  _iconDict[effectType] = icon;
  if (isHero) co_await UIExtension::LoadIconAsync(image, Icon::Buff(std::move(iconName)));
  if (!icon || !Alive()) co_return;

  // The count includes this icon: with a limit of 4 the fifth stays hidden.
  icon->Host().SetActive(static_cast<int>(_iconDict.size()) <= _limit);
  icon->Set(duration, flickerSeconds);
  RestWith(isHero ? E_Team::Player : E_Team::Enemy, *icon);
  auto ended = icon->OnComplete().Subscribe([this, effectType] { EndIcon(effectType); });
  // Tied to both the view and the icon, so it ends with whichever goes first.
  ended.AddTo(*this);
  ended.AddTo(*icon);
  ShowPlus();
}

void BattleBuffIconView::EndIcon(const std::string& effectType) {
  // Taken out before the icon is destroyed, so the counts in ShowWaitingIcon and ShowPlus no
  // longer include it.
  auto ended = _iconDict.extract(effectType);
  if (!ended) return;
  if (ended.mapped()) ended.mapped()->Host().Destroy();
  ShowWaitingIcon();
  ShowPlus();
}

Image* BattleBuffIconView::MakeIcon(const std::string& kind, bool isHero) {
  auto& first = isHero ? _iconBase : _iconBuffBase;
  // A hero has one original for both kinds. Otherwise whatever is not "buff" gets the debuff
  // original.
  auto& original = isHero || kind == "buff" ? first : _iconDebuffBase;
  if (!first || !original) return nullptr;
  auto* row = first->Host().Parent();
  auto& icon = InstantiateHidden(original->Host(), row);
  // Icons are named after their kind below, which is how a new buff finds a debuff and goes in
  // ahead of it.
  if (kind == "buff")
    if (auto* debuff = row->Find("debuff")) icon.SetSiblingIndex(debuff->SiblingIndex());
  icon.SetName(kind);
  return icon.Get<Image>();
}

void BattleBuffIconView::ShowWaitingIcon() {
  // An entry without an icon counts as shown, so it is never picked and dereferenced.
  auto isShown = [](auto& entry) { return !entry.second || entry.second->Host().ActiveSelf(); };
  auto waiting = std::ranges::find_if_not(_iconDict, isShown);
  if (waiting != _iconDict.end() && std::ranges::count_if(_iconDict, isShown) < _limit)
    waiting->second->Host().SetActive(true);
}

void BattleBuffIconView::ShowPlus() {
  if (!_plus) return;
  // New icons join the same row, so the plus sign is moved behind them each time.
  _plus->SetAsLastSibling();
  _plus->SetActive(static_cast<int>(_iconDict.size()) > _limit);
}

void BattleBuffIconView::Clear() {
  for (auto& [effect, icon] : _iconDict)
    if (icon) icon->Host().Destroy();
  _iconDict.clear();
}

}  // namespace Korvane
