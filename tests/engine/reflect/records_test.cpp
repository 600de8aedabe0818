/*
 * Writes declared records as JSON and MessagePack, reads them back and checks that values,
 * defaults and error messages come out as expected. Purse, with its base and its list of Coin,
 * carries a wide mix of field types through both forms. The tests then pin down the exact text and
 * bytes, what is forgiven when reading and what is refused with a FormatError. The last ones look
 * at the untyped Value tree that ParseJson and ParseMessagePack give, and at strings that may be
 * null.
 */
#include <gmock/gmock.h>

#include "engine/core/color.h"
#include "engine/reflect/json.h"
#include "engine/reflect/msgpack.h"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using namespace std::string_literals;

// Gold follows Copper and so is 6, the number used as a key in the reading test below.
ENUM(E_Metal, Iron, Copper = 5, Gold);

struct Coin {
  // Neither default is zero, so a field left at its default can be told from one that was cleared.
  FIELDS((E_Metal, Metal, E_Metal::Gold), (int, Worth, 3))
  bool operator==(const Coin&) const = default;
};

using MetalCounts = std::map<E_Metal, int>;
using CoinsByYear = std::map<int, Coin>;

struct PurseBase {
  FIELDS((int64_t, Owner), (NullableString, Note))
};

struct Purse : PurseBase {
  // The base's fields come first, so the written text begins with Owner and Note.
  FIELDS_AFTER(PurseBase, (std::string, Name, "purse"), (float, Weight, 1.5f), (double, Rate),
               (bool, Open, true), (std::vector<Coin>, Coins), (std::shared_ptr<Coin>, Lucky),
               (std::optional<int>, Lock), (MetalCounts, Counts), (CoinsByYear, ByYear), (Color, Tint),
               (uint8_t, Pockets, 2))
};

// Picks values that are easily lost: an owner beyond 32 bits, an empty note that isn't null, a
// lock that is set but 0, negative keys, and 255, the most that Pockets can hold.
Purse FullPurse() {
  Purse purse;
  purse.Owner = 5'000'000'000;
  purse.Note = "";
  purse.Name = "동전 \"지갑\"\n";
  purse.Weight = 0.1f;
  purse.Rate = -2.5e-7;
  purse.Open = false;
  purse.Coins = {{E_Metal::Iron, -200}, {E_Metal::Copper, 70000}};
  purse.Lucky = std::make_shared<Coin>(Coin{E_Metal::Copper, 7});
  purse.Lock = 0;
  purse.Counts = {{E_Metal::Gold, 2}};
  purse.ByYear = {{1999, {E_Metal::Iron, 1}}, {-5, {}}, {-50, {}}};
  purse.Tint = Color::red;
  purse.Pockets = 255;
  return purse;
}

void ExpectSame(const Purse& a, const Purse& b) {
  // Compares the whole records as trees; the checks after it compare typed fields directly, so a
  // null note can't pass for an empty one.
  EXPECT_EQ(ToValue(a), ToValue(b));
  EXPECT_EQ(a.Note, b.Note);
  EXPECT_EQ(a.Weight, b.Weight);
  EXPECT_EQ(a.Coins, b.Coins);
  EXPECT_EQ(a.ByYear, b.ByYear);
}

TEST(Records, ComeBackFromBothForms) {
  for (auto& purse : {FullPurse(), Purse()}) {
    ExpectSame(FromJson<Purse>(ToJson(purse)), purse);
    ExpectSame(FromJson<Purse>(ToJson(purse, true)), purse);
    ExpectSame(FromMessagePack<Purse>(ToMessagePack(purse)), purse);
  }
}

TEST(Records, JsonIsWrittenInDeclaredOrderWithShortNumbers) {
  auto text = ToJson(FullPurse());
  // The float 0.1f has to be written as 0.1, not with the long tail it gets when widened to a
  // double.
  EXPECT_THAT(text,
              testing::StartsWith(R"({"Owner":5000000000,"Note":"","Name":"동전 \"지갑\"\n","Weight":0.1,)"));
  EXPECT_THAT(text, HasSubstr(R"("Coins":[{"Metal":0,"Worth":-200},)"));
  EXPECT_THAT(ToJson(Purse()), HasSubstr(R"("Note":null,)"));
  // A double with a whole value keeps its ".0", so reading the text again gives a double and not
  // an integer.
  EXPECT_EQ(WriteJson(Value(Value::List{2.0, 1, true, Value()}), true),
            "[\n  2.0,\n  1,\n  true,\n  null\n]");
}

TEST(Records, JsonIsReadByNameInAnyCase) {
  // Names match in any case and unknown ones are skipped with all they hold. A null leaves the
  // weight at its default of 1.5, "12" is taken as a number, the unknown "Tin" leaves the coin's
  // metal at Gold, and the key "6" is Gold by its number.
  auto purse = FromJson<Purse>(R"({"pockets": 1, "unknown": [{}], "OWNER": "12", "weight": null, "note": null,
                                   "coins": [{"metal": "Copper"}, {"metal": "Tin"}], "Counts": {"Copper": 1, "6": 2}})");
  EXPECT_EQ(purse.Owner, 12);
  EXPECT_EQ(purse.Pockets, 1);
  EXPECT_EQ(purse.Weight, 1.5f);
  EXPECT_TRUE(purse.Note.IsNull());
  EXPECT_THAT(purse.Coins, ElementsAre(Coin{E_Metal::Copper, 3}, Coin{E_Metal::Gold, 3}));
  EXPECT_EQ(purse.Counts, (MetalCounts{{E_Metal::Copper, 1}, {E_Metal::Gold, 2}}));
}

TEST(Records, JsonOfAWrongTypeNamesTheField) {
  // Each message leads from the outer record to the inner field. The text with "Worth" lacks its
  // closing brace, so it fails in the parser and names no field.
  const std::pair<const char*, const char*> cases[] = {
      {R"({"Coins": [{"Worth": "many"}]})", "Purse.Coins: Coin.Worth: expected an integer, found \"many\""},
      {R"({"Coins": {}})", "Purse.Coins: expected a list"},
      {R"({"Pockets": 256})", "Purse.Pockets: 256 is out of range"},
      {R"({"Worth": 1.5)", "parse error"},
      {"[]", "expected an object"},
  };
  for (auto& [text, message] : cases) {
    try {
      FromJson<Purse>(text);
      // Reached only if nothing was thrown, which would otherwise pass unnoticed.
      ADD_FAILURE() << text;
    } catch (const FormatError& error) {
      EXPECT_THAT(error.what(), HasSubstr(message));
    }
  }
}

TEST(Records, OnlyContentMayHoldNoUnknownWord) {
  constexpr auto text = R"({"Lucky": {"Wort": 5, "Metal": "Tin"}, "Nmae": "x"})";
  EXPECT_EQ(FromJson<Purse>(text).Lucky->Worth, 3);
  std::vector<std::string> heard;
  // Without a listener misspelt names are dropped silently, as the read above shows. While this
  // object exists they are reported, in the order in which they are read, and the result stays the
  // same.
  UnknownWords listener([&](auto& word) { heard.push_back(word); });
  EXPECT_EQ(FromJson<Purse>(text).Lucky->Metal, E_Metal::Gold);
  EXPECT_THAT(heard,
              ElementsAre("Coin has no \"Wort\"", "E_Metal has no member \"Tin\"", "Purse has no \"Nmae\""));
}

TEST(Records, MessagePackTakesItsShortestForms) {
  // Cuts off the first two bytes, the list's head and the metal, so that only the number's own
  // form is compared.
  auto packed = [](int worth) { return ToMessagePack(Coin{E_Metal::Iron, worth}).substr(2); };
  EXPECT_EQ(packed(127), "\x7f");
  EXPECT_EQ(packed(200), "\xcc\xc8");
  EXPECT_EQ(packed(-1), "\xff");
  EXPECT_EQ(packed(-200), "\xd1\xff\x38");
  // The `s` suffix keeps the zero bytes; a plain literal would end at the first of them.
  EXPECT_EQ(packed(70000), "\xce\x00\x01\x11\x70"s);
  EXPECT_EQ(ToMessagePack(1.0f), "\xca\x3f\x80\x00\x00"s);
  EXPECT_EQ(ToMessagePack(std::shared_ptr<Coin>()), "\xc0");
  EXPECT_EQ(ToMessagePack(std::string(40, 'x')).substr(0, 2), "\xd9\x28");
}

TEST(Records, MessagePackOfAnotherLength) {
  // A field missing from the end of a list becomes 0, not its declared default of 3. This differs
  // from JSON, where an absent name keeps the default.
  EXPECT_EQ(FromMessagePack<Coin>("\x91\x05"), (Coin{E_Metal::Copper, 0})) << "no declared default";
  auto longer =
      WriteMessagePack(Value(Value::List{5, 6, "more", Value::Members{{"a", Value::List{1.5, Value()}}}}));
  std::string binary = "\xc4\x02xy", extension = "\xd6\x01wxyz", more = "\x07";
  // Four elements, of which the first is longer than Coin. Reading it must pass over the extra
  // string and map as well, or the next Skip would begin inside them.
  auto list = "\x94" + longer + binary + extension + more;
  MessagePackReader reader(list);
  EXPECT_EQ(reader.ReadListSize(), 4u);
  Coin coin;
  reader.Read(TypeOf<Coin>(), &coin);
  EXPECT_EQ(coin, (Coin{E_Metal::Copper, 6}));
  reader.Skip();
  reader.Skip();
  EXPECT_EQ(reader.ReadInt(), 7);
  EXPECT_TRUE(reader.AtEnd());
}

TEST(Records, DamagedMessagePackIsRefused) {
  auto whole = ToMessagePack(FullPurse());
  // Cuts the bytes at each length short of the whole, so no field may read past the end or accept
  // a partial record.
  for (size_t size = 0; size < whole.size(); ++size) {
    EXPECT_THROW(FromMessagePack<Purse>(whole.substr(0, size)), FormatError) << size;
  }
  const std::string cases[] = {"\x92\x05\xca\x3f\x80\x00\x00"s,  // a float for an integer
                               "\x92\x05\xce\xff\xff\xff\xff",   // too large
                               "\x81\x05\x06"};                  // a map
  for (auto& bytes : cases) EXPECT_THROW(FromMessagePack<Coin>(bytes), FormatError);
  // The head promises over four billion elements and a single byte follows, so the stated length
  // can't be taken at its word.
  EXPECT_THROW(FromMessagePack<std::vector<Coin>>("\xdd\xff\xff\xff\xff\x01"), FormatError);
  // Nesting this deep would exhaust the stack of a recursive parser; it has to be refused as a
  // format error.
  EXPECT_THROW(ParseMessagePack(std::string(100'000, '\x91') + "\x01"), FormatError);
  EXPECT_THROW(ParseJson(std::string(100'000, '[')), FormatError);
  // This text is valid and flat, so it is its length of 100,001 values that gets it refused.
  std::string longList = "[0";
  for (int i = 0; i < 100'000; ++i) longList += ",0";
  EXPECT_THROW(ParseJson(longList + "]"), FormatError);
}

TEST(Values, KeepTheirFormAndConvertWithoutLoss) {
  // "b" and "B" are both kept, in their order. A lookup prefers the exact name, so "B" finds the
  // object, while "N" and "A" still find "n" and "a".
  auto text = R"({"b":1,"a":[true,null,-2.5,"x"],"B":{"n":9223372036854775807}})";
  auto value = ParseJson(text);
  EXPECT_EQ(WriteJson(value), text);
  EXPECT_EQ(ParseMessagePack(WriteMessagePack(value)), value);
  EXPECT_EQ(value["B"]["N"].AsInt(), INT64_MAX);
  EXPECT_EQ(value["A"].AsList().size(), 4u);
  EXPECT_TRUE(value["none"]["deeper"].IsNull());
  EXPECT_EQ(Value("12").AsInt(), 12);
  // The argument is what comes back when the value can't become an integer without loss, as with
  // "1 2", 2.5 or 1e300.
  EXPECT_EQ(Value("1 2").AsInt(-1), -1);
  EXPECT_EQ(Value(2.5).AsInt(-1), -1);
  EXPECT_EQ(Value(1e300).AsInt(-1), -1);
  EXPECT_EQ(Value("0.25").AsDouble(), 0.25);
  EXPECT_EQ(Value(3).AsString(), "3");
}

TEST(Values, PartsOfATemporaryOutliveIt) {
  int64_t sum = 0;
  // Before C++23 the parsed value is destroyed before the loop's first turn, so AsList must give
  // something that doesn't depend on it.
  for (auto& part : ParseJson(R"({"a": [20, 22]})")["a"].AsList()) sum += part.AsInt();
  EXPECT_EQ(sum, 42);
}

TEST(NullableStrings, TellMissingFromEmpty) {
  NullableString missing, empty = "", text = std::string("a");
  // A missing string differs from an empty one, whether that is another NullableString or a plain
  // literal; only nullptr equals it.
  EXPECT_FALSE(missing == empty);
  EXPECT_FALSE(missing == "");
  EXPECT_TRUE(missing == nullptr);
  EXPECT_TRUE(text == std::string("a") && text == "a" && std::string_view("a") == text);
}

}  // namespace
}  // namespace engine
