/*
 * Shows banners in a carousel that turns by a timer, and follows the link of the banner that is
 * tapped. A cell gets its banner through UpdateContent, looks for the picture in the map shared by
 * all cells, and downloads it if it isn't there. InitializeAsync fills the carousel and wires it
 * once; from then on drags, changes of the banner and taps stop or restart the timer kept in
 * _slide. A tap runs through Open, which turns down banners past their end, to InternalMove, which
 * reads the link.
 */
#include "scenes/lobby/sc_lobby_event_carousel.h"

#include <charconv>

#include "common/image/cloud_storage_downloader.h"
#include "common/navigation/game_popups.h"
#include "common/navigation/scene_move.h"
#include "common/sound/sound_extension.h"
#include "engine/core/loop.h"
#include "engine/core/text.h"
#include "framework/data/config/server_time.h"
#include "userdata/state/game_data_manager.h"

namespace Korvane {

REGISTER_COMPONENT(ScLobbyEventCarouselCell);
REGISTER_COMPONENT(ScLobbyEventCarousel);

namespace {

std::optional<int> NumberOfLink(const std::string& text) {
  int number = 0;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  // from_chars stops at the first character that doesn't fit, so "12a" would give 12 without an
  // error. Comparing the end turns such a text down.
  if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
  return number;
}

// By its name or its number.
std::optional<E_Scene> SceneOf(const std::string& text) {
  if (auto scene = TryParseEnum<E_Scene>(text)) return scene;
  auto number = NumberOfLink(text);
  return number ? std::optional(static_cast<E_Scene>(*number)) : std::nullopt;
}

}  // namespace

void ScLobbyEventCarouselCell::SetupContext(std::shared_ptr<BannerContext> context) {
  CarouselCell::SetupContext(std::move(context));
  _icon->SetEnabled(false);
  _loading->SetActive(true);
  ButtonClickEventHelper::OnClickEvent(*_button, E_Se::Touch)
      .Subscribe([this] { Context->OnPressedCell(*this); })
      .AddTo(*this);
}

void ScLobbyEventCarouselCell::UpdateContent(const BannerPacket& data) {
  _picture = data.BannerImage;
  if (auto known = Context->Pictures.find(_picture); known != Context->Pictures.end())
    Show(known->second);
  else
    LoadAsync(_picture).Forget();
}

Task<> ScLobbyEventCarouselCell::LoadAsync(std::string picture) {
  auto sprite = co_await CloudStorageDownloader::DownloadAndLoadTextureSpriteAsync("Banner/Lobby", picture);
  // A failed download isn't kept, so the next cell with this banner tries again.
  if (sprite) Context->Pictures[picture] = sprite;
  // The cell may have been given another banner during the download, and a late picture must not
  // replace the newer one.
  if (_icon && _picture == picture) Show(std::move(sprite));
}

void ScLobbyEventCarouselCell::Show(Shared<Sprite> sprite) {
  _icon->SetEnabled(sprite != nullptr);
  _loading->SetActive(sprite == nullptr);
  _icon->sprite = std::move(sprite);
}

Task<> ScLobbyEventCarousel::InitializeAsync(std::vector<BannerPacket> packets, int time) {
  Initialize();
  UpdateData(std::move(packets), 0, true);
  AutoSlide(time);
  // exchange returns the old value, so the handlers are added on the first call only. Added twice,
  // they would open a link twice.
  if (std::exchange(_isWired, true)) return Task<>::FromResult();
  OnPressed().Subscribe([this](const BannerPacket& banner) { Open(banner); }).AddTo(*this);
  OnBeginDrag().Subscribe([this] { _slide.Dispose(); }).AddTo(*this);
  OnEndDrag().Subscribe([this, time] { AutoSlide(time); }).AddTo(*this);
  OnValueChanged()
      .Subscribe([this, time](const BannerPacket&) {
        // The banner also changes under the finger. Starting the timer then would pull the
        // carousel away from the player.
        if (!Scroller().Dragging()) AutoSlide(time);
      })
      .AddTo(*this);
  return Task<>::FromResult();
}

void ScLobbyEventCarousel::AutoSlide(int time) {
  auto next = [this] {
    // After the last one comes the first: with three banners, index 2 gives (2 + 1) % 3 = 0. max
    // prevents a division by zero when there are none.
    Select((Context().SelectedIndex() + 1) % std::max(1, static_cast<int>(Items().size())));
  };
  _slide = Interval(time).Subscribe(next).AddTo(*this);
}

void ScLobbyEventCarousel::Open(const BannerPacket& banner) {
  LogTrace("Click Banner : {}", banner.BannerImage);
  // An EndTime of 0 stands for a banner without an end. Others can run out while the lobby is
  // open, so the time is compared at the tap.
  if (banner.EndTime != 0 && banner.EndTime < ServerTime::Now()) {
    App::Popup->ShowToastMessage("TOASTMSG_BANNER_CLOSE_DESC");
    return;
  }
  if (banner.UseLink != 0) return;
  _slide.Dispose();
  InternalMove(Split(banner.URL, ';'));
}

// "ScShop;2;1" sets tab 2 and sub-tab 1 before the move. A part that isn't a number counts as 0,
// and for ScGacha a third part is passed over.
void ScLobbyEventCarousel::InternalMove(const std::vector<std::string>& link) {
  if (link.empty() || link[0].empty()) return;
  auto scene = SceneOf(link[0]);
  // What is neither a scene's name nor a number is taken for the name of a popup.
  if (!scene) {
    ShowPopupAsync(link[0]).Forget();
    return;
  }
  // Any other screen would leave them for the shop's next visit.
  bool isShop = scene == E_Scene::ScShop;
  auto& state = GameDataManager::Instance();
  if ((isShop || scene == E_Scene::ScGacha) && (link.size() == 2 || link.size() == 3))
    state.SceneTabClickIndex = NumberOfLink(link[1]).value_or(0);
  if (isShop && link.size() == 3) state.SceneSubTabClickIndex = NumberOfLink(link[2]).value_or(0);
  SceneMove::Move(*scene);
}

}  // namespace Korvane
