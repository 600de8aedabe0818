/*
 * Reads the texts and red marks of the game's screens, tab by tab, and later tells what has
 * changed. ReadEveryScreenAsync opens the screens one after another, and ReadTabAsync adds a page
 * for a tab, with its lists scrolled to the end. One step writes this survey to a file; the other
 * makes a new one and compares the pages by name. So whatever differs by chance or by the clock
 * has to be kept out of the lines.
 */
#include <regex>
#include <set>

#include "app/journey/hands.h"
#include "app/journey/journey.h"
#include "app/journey/samples/samples.h"
#include "app/journey/screen_reader.h"
#include "app/journey/steps/every_tab.h"
#include "engine/core/loop.h"
#include "engine/core/text.h"
#include "engine/io/files.h"
#include "engine/reflect/json.h"
#include "engine/ui/scroll_view.h"
#include "ui/text/typewrite_text.h"

namespace Korvane {
namespace {

// A tab of a screen, and all that a player sees there.
struct Page {
  FIELDS((std::string, Name), (std::vector<std::string>, Lines))
};
struct Survey {
  FIELDS((std::vector<Page>, Pages))
};

// A time that runs is another one at each look.
std::string WithoutTimes(const std::string& text) {
  // "2d 5h" becomes "~ ~" and "12:34:56" becomes "~". The word boundary leaves "3 demons" alone,
  // where a letter follows the d.
  static const std::regex time(R"(\d+ ?(d|h|min|s|sec)\b|\d+:\d+(:\d+)?)");
  return std::regex_replace(text, time, "~");
}

void ReadMarks(const Object& tree, std::vector<std::string>& lines) {
  // A hidden object hides all below it, so its whole branch is skipped.
  if (!tree.ActiveSelf()) return;
  if (SameInAnyCase(tree.Name(), "RedDot")) lines.push_back("mark on " + tree.Parent()->Name());
  for (int i = 0; i < tree.ChildCount(); ++i) ReadMarks(tree.Child(i), lines);
}

std::vector<std::string> ReadScreen() {
  auto& screen = *ScreenInFront();
  auto texts = TextsIn(screen);
  // What heroes say is drawn by lot.
  for (auto* speech : screen.GetAllInChildren<TypewriteText>())
    for (auto& said : TextsIn(speech->Host())) std::erase(texts, said);
  // Times are replaced only now, since what heroes say was taken out by comparing the raw texts.
  std::vector<std::string> lines;
  for (auto& text : texts) lines.push_back(WithoutTimes(text));
  ReadMarks(screen, lines);
  return lines;
}

// Down by what is seen of the list; false at its end.
bool TurnPage(ScrollView& list) {
  auto* view = list.content ? list.content->Host().Parent() : nullptr;
  if (!list.vertical || !view || !view->Rectangle()) return false;
  // The part of the content that doesn't fit into the view, and so the way that the position from
  // 1 (top) to 0 stands for.
  float hidden = list.content->Height() - view->Rectangle()->Height();
  if (hidden < 1 || list.VerticalPosition() < 0.001f) return false;
  // With a content of 1000 and a view of 400, 600 are hidden and a page is 400 / 600: the position
  // goes from 1 to 0.33, then to 0, and the next call returns false.
  list.SetVerticalPosition(std::max(0.0f, list.VerticalPosition() - view->Rectangle()->Height() / hidden));
  return true;
}

// What stands further down, too. A row that two pages show counts once.
Task<std::vector<std::string>> ReadWholeScreenAsync() {
  auto lines = ReadScreen();
  // Held as Ptr, because a list may vanish during the delays; it is asked for again after each of
  // them.
  std::vector<Ptr<ScrollView>> lists;
  for (auto* list : ScreenInFront()->GetAllInChildren<ScrollView>()) lists.emplace_back(*list);
  for (auto& list : lists) {
    float top = list ? list->VerticalPosition() : 0;
    while (list && TurnPage(*list)) {
      co_await Delay(0.1, Clock::Unscaled);
      for (auto& line : ReadScreen())
        if (std::ranges::count(lines, line) == 0) lines.push_back(line);
    }
    // Back to where it stood, so that reading leaves the screen as it was found.
    if (list && list->vertical) list->SetVerticalPosition(top);
  }
  co_return lines;
}

// What it shows is of a battle, a story or a summon, or it asks for something that can be done only once.
bool IsOfTheMoment(std::string_view screen) {
  // The whole name has to match. A scene must be listed in full, while for a popup the beginning
  // is enough: "Battle" also covers PopupBattleResult_01.
  static const std::regex names(
      "Sc(Entry|Title|Download|Battle|Dialogue|Summons(Character|Equipment))|"
      "Popup(Battle|Relic|Pause|Countdown|GloomriftRetry|CreateNickName).*");
  return std::regex_match(screen.begin(), screen.end(), names) || screen.find(' ') != screen.npos;
}

// Scenes first, then popups.
std::vector<std::string> ScreensToRead() {
  std::vector<std::string> screens;
  for (auto scene : EnumValues<E_Scene>())
    if (ComponentClass::Find(PresenterOf(scene))) screens.push_back(EnumName(scene));
  for (auto& sample : SampleNames())
    if (sample.starts_with("Popup")) screens.push_back(sample);
  std::erase_if(screens, &IsOfTheMoment);
  return screens;
}

std::string FileOf(const Step& step) { return step.journey->PictureFolder() + "/survey.json"; }

// Takes its arguments by value, as it goes on after waits, when the lambda that called it may be
// gone.
Task<> ReadTabAsync(std::shared_ptr<Survey> survey, std::string screen, int tab) {
  co_await Until(&IsAtRest);
  co_await Delay(0.3, Clock::Unscaled);
  auto lines = co_await ReadWholeScreenAsync();
  // Screen and tab number make the name by which two surveys are matched.
  survey->Pages.push_back({fmt::format("{} {}", screen, tab), std::move(lines)});
}

Task<std::shared_ptr<Survey>> ReadEveryScreenAsync(Step step) {
  auto survey = std::make_shared<Survey>();
  for (auto& screen : ScreensToRead()) {
    try {
      co_await PlayLineAsync(step, "open " + screen);
    } catch (const std::runtime_error&) {  // there is nothing to be shown today
      // Recorded under the bare name, without a tab, so a screen that opens in one survey and not
      // in the other turns up as a difference.
      survey->Pages.push_back({screen, {"doesn't open"}});
      continue;
    }
    co_await LookAtEveryTabAsync(0.2, [=](int tab) { return ReadTabAsync(survey, screen, tab); });
    // A popup would still lie in front when the next screen is opened.
    if (WaitingPopup()) co_await PlayLineAsync(step, "home");
  }
  co_return survey;
}

Task<> ReadEveryScreen(Step step) {
  auto survey = co_await ReadEveryScreenAsync(step);
  Files::Write(FileOf(step), ToJson(*survey, true));
}

// Counts copies, so a line that stands twice here and once there is a difference too. The order of
// lines plays no part.
std::string LinesOnlyIn(const Page& page, const Page& other) {
  std::string text;
  for (auto& line : page.Lines)
    if (std::ranges::count(page.Lines, line) > std::ranges::count(other.Lines, line))
      text += " \"" + line + "\"";
  return text.empty() ? " nothing else" : text;
}

Task<> ExpectSameScreens(Step step) {
  // Throws if there is no file, so "read every screen" has to come first.
  auto before = FromJson<Survey>(Files::Read(FileOf(step)).value());
  auto now = co_await ReadEveryScreenAsync(step);
  std::string differences;
  for (auto& page : now->Pages) {
    auto old = std::ranges::find(before.Pages, page.Name, &Page::Name);
    // A page that the old survey lacks is compared with an empty one, and all its lines count as
    // new.
    auto past = old == before.Pages.end() ? Page() : *old;
    auto gone = LinesOnlyIn(past, page), come = LinesOnlyIn(page, past);
    // No line can be in excess on both sides, so the two texts are equal when both say " nothing
    // else".
    if (gone != come) differences += fmt::format("\n  {}:{} became{}", page.Name, gone, come);
  }
  if (!differences.empty()) step.Fail("screens show something else:" + differences + "\n");
}

[[maybe_unused]] const bool surveySteps = AddSteps({
    {"read every screen", &ReadEveryScreen},
    {"expect every screen as read", &ExpectSameScreens},
});

}  // namespace
}  // namespace Korvane
