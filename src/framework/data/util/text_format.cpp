/*
 * Fills placeholders in a text and formats their values. FormatText scans the text once, copying
 * plain characters and passing each placeholder's form to its argument. TextArgument::Format
 * returns strings unchanged and sends numbers by their form either to ByPicture or to a letter's
 * case. Both ways round through Fixed, so halves behave alike in them.
 */
#include "framework/data/util/text_format.h"

#include <charconv>

#include "engine/core/text.h"

namespace Tarsel {
namespace {

// The shortest text that reads back as the same number; as the same float, where it is one.
std::string Plain(double value) {
  // A float 0.1 widened to double would print as 0.10000000149011612; going back through float
  // gives 0.1.
  auto single = static_cast<float>(value);
  return single == value ? fmt::format("{}", single) : fmt::format("{}", value);
}

std::string Fixed(double value, int decimals) {
  // Halves go away from zero, as players read them.
  double scale = std::pow(10.0, decimals);
  double rounded = std::round(value * scale) / scale;
  // Replaces negative zero, so that -0.2 without decimals gives "0" and not "-0".
  return fmt::format("{:.{}f}", rounded == 0 ? 0.0 : rounded, decimals);
}

// A picture of the number, such as "00", "0.##" or "#,##0".
std::string ByPicture(double value, std::string_view picture) {
  auto point = picture.find('.');
  auto whole = picture.substr(0, point);
  auto part = point == picture.npos ? std::string_view() : picture.substr(point + 1);
  auto count = [](std::string_view text, char c) {
    return static_cast<int>(std::count(text.begin(), text.end(), c));
  };
  // Each '0' after the point is a decimal that stays, each '#' one that goes when it is a trailing
  // zero: in "0.##", 0.5 goes from "0.50" to "0.5", and 3 from "3.00" to "3".
  int least = count(part, '0'), most = least + count(part, '#');
  auto text = Fixed(value, most);
  if (auto dot = text.find('.'); dot != text.npos) {
    while (text.size() - dot - 1 > static_cast<size_t>(least) && text.back() == '0') text.pop_back();
    if (text.back() == '.') text.pop_back();
  }
  // Padding goes in behind the minus: -7 in "00" gives "-07".
  size_t sign = text.starts_with('-') ? 1 : 0;
  auto digits = std::min(text.find('.'), text.size()) - sign;
  for (auto wanted = static_cast<size_t>(count(whole, '0')); digits < wanted; ++digits)
    text.insert(sign, "0");
  return whole.find(',') == whole.npos ? text : GroupDigits(text);
}

}  // namespace

std::string TextArgument::Format(std::string_view form) const {
  if (auto* text = std::get_if<std::string>(&_value)) return *text;
  // Integers keep their own path where no decimals are wanted, since a double is inexact beyond
  // 2^53.
  auto* whole = std::get_if<int64_t>(&_value);
  double value = whole ? static_cast<double>(*whole) : std::get<double>(_value);
  if (form.empty()) return whole ? std::to_string(*whole) : Plain(value);
  if (form.find_first_of("0#") == 0) return ByPicture(value, form);
  // Stays -1 where no number follows the letter, which selects the default: two decimals, or one
  // digit for D.
  int digits = -1;
  std::from_chars(form.data() + 1, form.data() + form.size(), digits);
  constexpr int mostDigits = 20;  // no number has more
  digits = std::min(digits, mostDigits);
  switch (form[0]) {
    case 'N':
    case 'n':
      // A bare "N" gives integers no decimals but other numbers two.
      return whole && digits <= 0 ? GroupDigits(std::to_string(*whole))
                                  : GroupDigits(Fixed(value, digits < 0 ? 2 : digits));
    case 'F':
    case 'f':
      return Fixed(value, digits < 0 ? 2 : digits);
    case 'D':
    case 'd':
      return ByPicture(value, std::string(static_cast<size_t>(std::max(1, digits)), '0'));
    case 'P':
    case 'p':
      return GroupDigits(Fixed(value * 100, digits < 0 ? 2 : digits)) + "%";
    default:
      // An unknown letter gives the plain number; the empty form returns before it could get here
      // again.
      return Format();
  }
}

std::string FormatText(std::string_view text, const TextArguments& arguments) {
  std::string result;
  for (size_t i = 0; i < text.size(); ++i) {
    char c = text[i];
    if ((c == '{' || c == '}') && i + 1 < text.size() && text[i + 1] == c) {
      result += c;
      ++i;
      continue;
    }
    auto end = c == '{' ? text.find('}', i) : text.npos;
    size_t index = 0;
    if (end != text.npos) {
      auto [after, error] = std::from_chars(text.data() + i + 1, text.data() + end, index);
      // Reading `after` is valid even when the digits run up to `end`, as that is the closing
      // brace. For "{1:N0}" it stops at the colon, with index 1 and form "N0".
      bool isPlaceholder = error == std::errc() && (*after == '}' || *after == ':');
      if (isPlaceholder && index < arguments.size()) {
        auto form = *after == ':' ? std::string_view(after + 1, text.data() + end) : std::string_view();
        result += arguments[index].Format(form);
        i = end;
        continue;
      }
    }
    // A brace that opens no usable placeholder is copied alone, and the scan goes on right behind
    // it.
    result += c;
  }
  return result;
}

}  // namespace Tarsel
