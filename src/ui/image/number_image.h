#pragma once

#include "framework/presentation/widgets/ease_value_view.h"

namespace Korvane {

// Shows its value with pictures of digits.
class NumberImage : public EaseValueViewBase {
 public:
  NESTED_ENUM(NumberType, INT, FLOAT,
              TIME,      // minutes and seconds
              SECONDS);  // seconds and hundredths
  COMPONENT(NumberImage, EaseValueViewBase)
  SETTINGS((NumberImage::NumberType, _type), (std::vector<Ptr<Image>>, _integers),  // the last digit first
           (std::vector<Ptr<Image>>, _decimals),        // of the second part, in the same order
           (std::vector<AssetLink<Sprite>>, _numbers))  // 0 to 9; without them, those of the game
 protected:
  void OnCreated() override;

 private:
  Task<> LoadNumbersAsync();
  void Show(float value);
  void Draw(int number, const std::vector<Ptr<Image>>& digits) const;
  int _integer = 0, _second = 0;  // drawn last
};

}  // namespace Korvane
