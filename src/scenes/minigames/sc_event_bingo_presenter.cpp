/*
 * Sets up the bingo scene and keeps two end times: the event's own for the tabs, and a later one
 * for the board. The presenter fetches the game if none is held, and shows the scene as closed
 * without an event, game or master row. The view then wires its parts, and their signals meet in
 * SetRedDot.
 */
#include "scenes/minigames/sc_event_bingo_presenter.h"

#include "api/mini_game/mini_game_use_cases.h"
#include "core/badges/game_red_dot_manager.h"
#include "data/config/global_config.h"

namespace Korvane {

REGISTER_COMPONENT(ScEventBingoView);
REGISTER_SCENE(ScEventBingoPresenter);

Task<> ScEventBingoView::InitializeAsync(Shared<DataEvent> event, Row<BingoMaster> master) {
  auto config = GlobalConfigMaster::GetDataAtJson<BingoConfig>().value_or(BingoConfig());
  auto play = EventTerms::Of(*event, master->MissionGroupID, ShopMenuType::Bingo);
  _exchange = play;
  // An event that ends on the 10th with 3 expiry days leaves the board playable until the 13th.
  _exchange.End = play.End.AddDays(config.RewardExpireDays);

  _header->ShowHelp(E_GuideType::Bingo);
  _header->ShowItem(master->ItemID);
  _header->OnEnded
      .Subscribe([this] {
        _header->ShowExchangeTime(_exchange.End);
        _tabs->UpdateRedDots();
        SetRedDot();
      })
      .AddTo(*this);
  _tabs->OnChanged.Subscribe([this] { SetRedDot(); }).AddTo(*this);
  // Has to precede the board's Initialize, which publishes this signal while it first draws.
  _board->UpdateRedDot.Subscribe([this] { SetRedDot(); }).AddTo(*this);
  _board->Initialize(_exchange, config.MaxTileOpenCount, _header);
  co_await _header->InitializeAsync(event);
  // For an event that was already over when the scene opened; the OnEnded handler above covers one
  // that ends meanwhile.
  if (play.HasEnded()) {
    Ui::Localized(_header->_titleText, "UI_EVENT_TIMER_CLOSE");
    _header->ShowExchangeTime(_exchange.End);
  }
  co_await _tabs->InitializeAsync(play);
}

void ScEventBingoView::SetRedDot() {
  GameRedDotManager::Instance().UpdateItem(E_ItemType::LuckyPendant);
  _header->UpdateItemCount();
  // The dot needs both an item to play with and an exchange that is still open.
  _tabs->SetMainRedDot(_header->ItemCount() > 0 && !_exchange.HasEnded());
}

Task<> ScEventBingoPresenter::InitializeAsync() {
  co_await ScenePresenterBase::InitializeAsync();
  ShowBackButton();
  InitializeSceneMenu();
  // A reference, so the check further down sees the game that the request has stored.
  auto& game = GameDataManager::Instance().BingoGameData;
  if (!game) co_await Api::MiniGame::GetBingoGame::UseCase::ConnectAsync();
  auto event = FindEvent(EventType::Bingo);
  auto master = event && game ? BingoMaster::Get(game->BingoId) : nullptr;
  if (!master) co_return _view->_header->ShowClosed();
  co_await _view->InitializeAsync(event, master);
}

}  // namespace Korvane
