/*
 * Splits the eased value into two whole numbers and draws them as digit sprites, redrawing a
 * number when it changes. The sprites may arrive later than the first value, so the numbers are
 * remembered even while nothing can be drawn.
 */
#include "ui/image/number_image.h"

#include "framework/data/assets/asset_services.h"

namespace Korvane {

REGISTER_COMPONENT(NumberImage);

void NumberImage::OnCreated() {
  if (_numbers.size() < 10) LoadNumbersAsync().Forget();
  CurrentValue().Subscribe([this](float value) { Show(value); }).AddTo(*this);
}

Task<> NumberImage::LoadNumbersAsync() {
  const std::string path = "SpriteAtlas/Atlas_IconNum";
  auto atlas = AssetServices::Loader ? co_await AssetServices::Loader->LoadAsync<Atlas>(path) : nullptr;
  std::vector<AssetLink<Sprite>> numbers(10);
  for (int digit = 0; digit < 10; ++digit) {
    auto name = fmt::format("ImgTxt_InNum{:02}", digit);
    auto sprite = atlas ? atlas->Find(name) : nullptr;
    numbers[static_cast<size_t>(digit)] = sprite ? sprite : Sprite::StandIn(path + "/" + name);
  }
  _numbers = std::move(numbers);
  // What it was to show meanwhile.
  if (_integer != 0) Draw(_integer, _integers);
  if (_second != 0) Draw(_second, _decimals);
}

void NumberImage::Show(float value) {
  int integer = static_cast<int>(value), second = 0;
  if (_type == NumberType::TIME) {
    // 125 becomes 2 minutes and 5 seconds.
    second = integer % 60;
    integer /= 60;
  } else if (_type != NumberType::INT) {
    double shift = _type == NumberType::SECONDS ? 100 : std::pow(10.0, static_cast<double>(_decimals.size()));
    // 1.9 is held as a hair less, and would end in 8.
    double all = std::trunc(value * shift + 0.01);
    // As SECONDS, 12.34 makes 1234 in all, so 12 here and 1234 - 12 * 100 = 34 below.
    integer = static_cast<int>(all / shift);
    second = static_cast<int>(all - integer * shift);
  }
  if (integer != std::exchange(_integer, integer)) Draw(integer, _integers);
  if (second != std::exchange(_second, second)) Draw(second, _decimals);
}

// The lowest digits, where there are too few images; 0 in those that are left over.
void NumberImage::Draw(int number, const std::vector<Ptr<Image>>& digits) const {
  if (_numbers.size() < 10 || number < 0) return;
  for (auto& digit : digits) {
    // 42 on three images gives 2, 4 and 0. An empty handle still uses up its digit, so the others
    // keep their places.
    if (digit) digit->sprite = _numbers[static_cast<size_t>(number % 10)];
    number /= 10;
  }
}

}  // namespace Korvane
