/*
 * Fills two displays of a summon's result: a small card for the list, and a large one with
 * portrait, name and spoken line. The large one works in two stages: InitializeAsync keeps any
 * memory pieces in _itemData and shows their hero, and a later ChangeShard reveals the pieces.
 * HeroOf finds the hero for both kinds of result.
 */
#include "scenes/summons/summon_hero_cards.h"

#include "core/sound/character_voice_manager.h"
#include "engine/core/random.h"
#include "scenes/scene_kit.h"
#include "scenes/summons/summon_haul.h"
#include "userdata/heroes/hero_rewards.h"

namespace Korvane {

REGISTER_COMPONENT(ScSummonsCharacterItemInfo);
REGISTER_COMPONENT(ScSummonsCharacterOnceInfo);

namespace {

// One of the hero's lines, by chance; null where there is none.
Row<InterfaceDialogueMaster> SummonLineOf(const RevenantMaster& hero) {
  // The group's first skin lists dialogue groups, parted by semicolons. One of them is drawn, and
  // its first row is the line.
  auto skin = HeroSkinMaster::First<&HeroSkinMaster::HeroGroupKey>(hero.GroupKey);
  auto groups = Split(skin ? std::string(skin->SummonSceneDialogue) : "", ';');
  if (groups.empty()) return nullptr;
  auto& group = groups[Random::Range(0, static_cast<int>(groups.size()))];
  return InterfaceDialogueMaster::First<&InterfaceDialogueMaster::GroupKey>(NullableString(group));
}

}  // namespace

void ScSummonsCharacterItemInfo::Initialize(const Reward& reward, bool isNew) {
  bool isHero = reward->Type == RewardType::Revenant;
  Ui::Show(_characterCardView, isHero);
  Ui::Show(_characterIconView, !isHero);
  if (isHero) {
    _characterCardView->Initialize(reward);
    _characterCardView->SetNew(isNew);
  } else if (auto item = RewardExtension::GetDataItem(reward)) {
    _characterIconView->Initialize(*item, item->Count);
    // The handle is captured by value, so the item lives on with the tap handler after this call.
    OnTap(_characterIconView, this, [item] { return Ui::ShowDetailAsync(*item); });
  }
}

Shared<UserCharacterModel> ScSummonsCharacterOnceInfo::HeroOf(const Reward& reward) {
  auto pieces = RewardExtension::Get<RewardItem>(reward);
  if (!pieces) return RewardExtension::GetCharacterModel(reward);
  int heroId = GetRevenantID(pieces->Data->ItemId).RevenantID;
  // GetRevenantID can return an id that the hero table lacks, so it is checked before a model is
  // asked for.
  return RevenantMaster::GetOrDefault(heroId) ? UserCharacterUseCase().GetModelWithHeroId(heroId) : nullptr;
}

// The reward must be one for which HeroOf gives a model. It is taken by value because the
// coroutine may outlast the caller's own. The icons load alongside, while the greeting waits for
// the portrait.
Task<> ScSummonsCharacterOnceInfo::InitializeAsync(Reward reward) {
  Initialize_Shard(reward);
  auto model = HeroOf(reward);
  auto hero = model->DataCharacter;
  Ui::Text(_characterName, hero->Name());
  if (_weaponIconView) _weaponIconView->InitializeAsync(*hero).Forget();
  if (_rarityView) _rarityView->InitializeAsync(*hero).Forget();
  co_await _spineParent->ShowAsync(model->Skin.Master->Spine, E_Scene::ScSummonsCharacter);
  co_await GreetAsync(hero->Master);
}

Task<> ScSummonsCharacterOnceInfo::GreetAsync(Row<RevenantMaster> hero) {
  auto line = SummonLineOf(*hero);
  // The empty text also clears the line of a hero shown before.
  Ui::Text(_characterGetText, line ? Localize::Get(line->DialogueKey) : "");
  if (line) co_await CharacterVoiceManager::Instance().PlaySingleAsync(line->VoiceGroupKey, hero->Name);
}

void ScSummonsCharacterOnceInfo::Initialize_Shard(const Reward& reward) {
  Ui::Hide(_itemAnimator);
  _itemData = RewardExtension::GetDataItem(reward);
}

void ScSummonsCharacterOnceInfo::ChangeShard() {
  // Taken out of the field, so that a second call finds nothing and doesn't play the change again.
  auto pieces = std::exchange(_itemData, nullptr);
  if (!pieces) return;
  Ui::Show(_itemAnimator);
  _itemIconView->Initialize(*pieces, pieces->Count);
  Ui::Text(_itemName, fmt::format("{} × {}", pieces->Name(), pieces->Count));
  _itemAnimator->SetTrigger("Play");
}

}  // namespace Korvane
