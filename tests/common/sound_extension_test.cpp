/*
 * Checks that a click on a button plays its sound and reaches whoever listens or waits, with a
 * sound library that notes what was heard, and that each sound named in the enums has a clip.
 */
#include "common/sound/sound_extension.h"

#include "support/sound_library.h"
#include "support/temp_folder.h"

namespace Korvane {
namespace {

using testing::ElementsAre;

using SoundExtensionTest = SoundTest;

TEST_F(SoundExtensionTest, ClicksAreHeard) {
  // A length of one second keeps Touch playing until the test asks about it.
  library->lengths["Sound/Se/Touch"] = library->lengths["Sound/Se/Back"] = 1;
  auto& button = Object::Create("Buy").Add<Button>();
  int chosen = 0;
  ButtonClickEventHelper::OnClickEvent(button, 7, E_Se::Touch)
      .Subscribe([&](int id) { chosen = id; })
      .AddTo(button);
  // Touch is now bound to the button twice, yet one click plays it once.
  ButtonClickEventHelper::OnClickEvent(button, E_Se::Touch);  // still one sound
  auto clicked = ButtonClickEventHelper::OnClickWithSoundAsync(button, E_Se::Back);
  button.Click();
  EXPECT_EQ(chosen, 7);
  // The wait ends within the click itself, without a further frame.
  EXPECT_TRUE(clicked.Done());
  EXPECT_THAT(Heard(), ElementsAre("Touch", "Back"));
  EXPECT_TRUE(SoundExtension::IsPlaying(E_Se::Touch));
  SoundExtension::Stop(E_Se::Touch);
  EXPECT_FALSE(SoundExtension::IsPlaying(E_Se::Touch));
}

TEST(SandboxSoundTest, EveryNamedSoundHasATune) {
  TempFolder folder;
  Files::SetFolders(folder / "own", "sandbox/content");
  // The path is built from the enum's name, so a new value without a tune fails here.
  for (auto se : EnumValues<E_Se>())
    EXPECT_TRUE(SoundClip::StandIn(fmt::format("Sound/Se/{}", EnumName(se)))) << EnumName(se);
  for (auto bgm : EnumValues<E_Bgm>())
    EXPECT_TRUE(SoundClip::StandIn(fmt::format("Sound/Bgm/{}", EnumName(bgm)))) << EnumName(bgm);
}

}  // namespace
}  // namespace Korvane
