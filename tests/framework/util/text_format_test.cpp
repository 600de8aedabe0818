/*
 * Fills text templates from a table of cases and names the template that came out wrong.
 */
#include "framework/data/util/text_format.h"

#include <gtest/gtest.h>

namespace Tarsel {
namespace {

TEST(TextFormat, FillsPlaceholders) {
  struct Case {
    std::string text;
    TextArguments arguments;
    std::string result;
  };
  // 2.05 becomes 2.1 although the double lies just below the half. Placeholders without an
  // argument, unknown names and a lone brace stay as they are, and a huge width is capped instead
  // of filling the memory.
  for (auto& [text, arguments, result] :
       std::vector<Case>{{"{0} of {1}", {1, "ten"}, "1 of ten"},
                         {"{0:N0} gold", {1234567}, "1,234,567 gold"},
                         {"{0:n0} {0:#,##0}", {-1234}, "-1,234 -1,234"},
                         {"{0:00}:{1:D2}", {7, 30}, "07:30"},
                         {"{0:F1} {0:0.#} {0:0.00}", {2.05}, "2.1 2.1 2.05"},
                         {"{0:0.#}", {3.0}, "3"},
                         {"{0:P0} {1}", {0.5, 1.5f}, "50% 1.5"},
                         {"{0} s, {1}, {2}", {0.3f, 0.3, 1e6f}, "0.3 s, 0.3, 1000000"},
                         {"{{0}} {2} {x} {", {1}, "{0} {2} {x} {"},
                         {"{0:N2}", {1234.5}, "1,234.50"},
                         {"{0:D999999999}", {7}, "00000000000000000007"}})
    EXPECT_EQ(FormatText(text, arguments), result) << text;
}

}  // namespace
}  // namespace Tarsel
