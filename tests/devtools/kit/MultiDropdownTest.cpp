/*
 * Taps the options of a dropdown that allows several choices and checks its value, its caption and
 * its change notices.
 */
#include "devtools/kit/MultiDropdown.h"

#include "support/CanvasScreen.h"

namespace {
class MultiDropdownTest : public CanvasScreen {};

TEST_F(MultiDropdownTest, TicksGatherInTheirOrderWhileTheListStaysOpen) {
    MultiDropdown& dropdown = *Clone(Scenes::Template("devtools/multi_dropdown"), Root)->Get<MultiDropdown>();
    dropdown.Options = {"Easy", "Medium", "Hard"};
    int changes = 0;
    dropdown.Changed.Add(&dropdown, [&](int) { ++changes; });
    Step();
    hand.Tap(dropdown.Node());
    std::vector<Toggle*> ticks = dropdown.Node().GetAllInChildren<Toggle>();
    ASSERT_EQ(ticks.size(), 3u);

    // The second tap on option 1 takes it out again, which leaves 2 and 0 in the order they were
    // ticked.
    for (size_t option : {1u, 2u, 0u, 1u}) hand.Tap(ticks[option]->Node());
    Step();
    EXPECT_EQ(dropdown.ValueString(), "2,0");
    EXPECT_EQ(dropdown.Caption->Text(), "2 selected");
    EXPECT_EQ(changes, 4);

    // Filling once and clearing twice bring the count of changes from 4 to 7.
    dropdown.FillSelectedIndex();
    Step();
    EXPECT_TRUE(ticks[1]->IsChecked());
    dropdown.Hide();
    dropdown.ClearSelectedIndex();
    dropdown.ClearSelectedIndex();
    Step();
    EXPECT_EQ(dropdown.Caption->Text(), "0 selected");
    EXPECT_EQ(changes, 7);
}
}  // namespace
