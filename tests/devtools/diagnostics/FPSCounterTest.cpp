/*
 * Feeds the loop frames of a set length and checks that the counter writes their rate to its
 * label, but never more than 60.
 */
#include "devtools/diagnostics/FPSCounter.h"

#include "support/CanvasScreen.h"

namespace {
class FPSCounterTest : public CanvasScreen {};

TEST_F(FPSCounterTest, ShowsTheRateUpToSixty) {
    auto* label = Element("Rate")->Add<RichTextLabel>();
    Root->Add<FPSCounter>([&](FPSCounter& counter) { counter.Display = label; });
    auto shownAt = [&](int64_t rate) {
        // In nanoseconds, so each call plays about one second.
        for (int64_t frame = 0; frame < rate; ++frame) Loop::Frame(1'000'000'000 / rate);
        return std::stoi(label->Text());
    };
    EXPECT_NEAR(shownAt(30), 30, 5);  // time that is carried over makes it waver
    EXPECT_EQ(shownAt(120), 60);
}
}  // namespace
