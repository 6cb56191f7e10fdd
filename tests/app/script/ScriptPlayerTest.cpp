/*
 * Plays small scripts against a canvas built by hand and compares the complaint they end with.
 * Play is the way in for nearly every check: an empty answer means that all steps were done.
 * Buttons note their taps in Clicked, so a test can also see which of several was hit, or that
 * none was. Besides finding and tapping, the tests cover remembered numbers, translated labels and
 * labels too long for their box.
 */
#include "app/script/ScriptPlayer.h"

#include "app/script/LabelCheck.h"
#include "engine/data/Files.h"
#include "presentation/localization/TranslationSystem.h"
#include "support/CanvasScreen.h"
#include "support/GameContent.h"
#include "support/TemporaryFolder.h"

using testing::HasSubstr;

class ScriptPlayerTest : public CanvasScreen {
protected:
    // The x is both the button's place and its mark in Clicked, so buttons of one test need
    // different ones.
    Button* AddButton(std::string name, SceneObject* parent, float x) {
        auto* button = Element(name, parent, {x, 0})->Add<Image>()->Node().Add<Button>();
        button->Clicked.Add(button, [this, x] { Clicked.push_back(x); });
        return button;
    }
    // Answers its complaint.
    static std::string Play(const std::string& lines) {
        TemporaryFolder folder;
        Files::Write(folder.Path + "/try.txt", "patience 5\n" + lines);
        std::string complaint;
        ScriptPlayer player(ScriptFile::Read(folder.Path + "/try.txt"));  // may throw, so before the listener
        const int listener = Log::Listen([&](const LogEntry& entry) {
            if (entry.Type == LogType::Error) complaint += entry.Message;
        });
        while (player.Advance()) Loop::Frames(1);
        // Delivered before the listener goes, so that an error logged in the last step still gets
        // into the complaint. The listener writes to a local variable and must be gone before the
        // return.
        Log::Deliver();
        Log::StopListening(listener);
        return complaint;
    }

    std::vector<float> Clicked;
};

TEST_F(ScriptPlayerTest, APathMeansWhatShows) {
    AddButton("Buy", nullptr, -300);
    SceneObject* list = Element("List", Element("Shop"));
    AddButton("Buy", list, -100)->Node().SetActive(false);
    AddButton("Buy", list, 100);
    AddButton("Buy", list, 300);
    // The bare Buy takes the button at -300. Under Shop the one at -100 is off and does not count,
    // so Shop/Buy is 100 and Buy[2] is 300. No third one shows, so waiting for it to be gone
    // succeeds.
    EXPECT_EQ(Play("tap Buy\ntap Shop/Buy\ntap List/Buy[2]\nwait gone List/Buy[3]"), "");
    EXPECT_THAT(Clicked, testing::ElementsAre(-300, 100, 300));
}

TEST_F(ScriptPlayerTest, AStepThatCannotBeDoneSaysWhyAndEndsIt) {
    AddButton("Fine", nullptr, 300);
    AddButton("Grey", nullptr, -300)->Interactable = false;
    AddButton("Off", nullptr, -150)->Node().SetActive(false);
    AddButton("Far", nullptr, 900);
    AddButton("Under", nullptr, 0);
    // Added last and in the same place, so it lies over Under and takes its tap.
    Element("Shade")->Add<Image>();
    const std::pair<std::string, std::string> cases[] = {
        {"tap Absent", "try.txt:2: tap Absent: after 5 frames, Absent does not exist."},
        {"tap Grey", "is disabled"},
        {"tap Off", "is switched off"},
        {"tap Far", "outside of the screen"},
        {"tap Under", "is covered by Canvas/Shade"},
        {"wait gone Fine", "still shows"},
        {"expect Grey:Button.Interactable true", "has false"},
        {"type Hello", "no field has the keyboard"},
        {"hold", "ends too soon"},
    };
    // The tap on Fine would succeed if it were reached, so an empty Clicked afterwards proves that
    // each script ended at its first failing step.
    for (const auto& [line, complaint] : cases) EXPECT_THAT(Play(line + "\ntap Fine"), HasSubstr(complaint));
    EXPECT_TRUE(Clicked.empty());
    // An unknown command is refused while the script is read, as an exception and not as a logged
    // complaint.
    EXPECT_THROW(Play("jump"), std::runtime_error);
}

TEST_F(ScriptPlayerTest, CountsFromNumbersThatItHasSeen) {
    auto* wallet = Element("Wallet")->Add<RichTextLabel>();
    // The price must be read as 15, past the sprite's tag and without the 20 after the slash.
    Element("Price", nullptr, {-300, 0})->Add<RichTextLabel>()->SetText("<sprite=1> 15<size=70%>/20");
    SceneObject* thanks = Element("Thanks", nullptr, {0, 200});
    Button* pay = AddButton("Pay", nullptr, 300);
    // Runs after the listener of AddButton, which has already noted the tap. The first tap makes
    // the wallet 85, the second makes it 70 and shows Thanks.
    pay->Clicked.Add(pay, [&] {
        wallet->SetText(std::to_string(100 - 15 * Clicked.size()));
        thanks->SetActive(Clicked.size() == 2);
    });
    wallet->SetText("100");
    thanks->SetActive(false);
    const std::string look = "patience 30\nremember had Wallet\nremember price Price\n";
    // Two taps are needed until Thanks shows, so 100 - 2 * 15 gives the 70 in the wallet. The bar
    // in the read step separates texts of which one is enough.
    EXPECT_EQ(Play(look + "tap Pay until Thanks\ncount Wallet had - 2 * price\nread Wallet 85|70"), "");
    // The script remembers anew: the wallet now has 70, and 70 + 15 is the 85 that it does not
    // show.
    EXPECT_THAT(Play(look + "count Wallet had + price"), HasSubstr("shows 70, not 85"));
    EXPECT_THAT(Play(look + "count Wallet debt"), HasSubstr("is no number"));
    EXPECT_THAT(Play(look + "tap Pay until Absent"), HasSubstr("Absent does not exist"));
}

TEST_F(ScriptPlayerTest, ReadsWhatALabelSaysInAnotherLanguage) {
    Play("wait 1");  // with the usual content, of which the first frame reads the keys
    TemporaryFolder folder;
    Files::Write(folder.Path + "/Translations/eng.txt",
                 "Level=Level {0}\nSilver=Silver\nChest={0} chest, {1} m\nReady=Ready!");
    Files::Write(folder.Path + "/Translations/fin.txt",
                 "Level=Taso {0}\nSilver=Hopea\nChest={1} m: arkku {0}\nReady=Valmis!");
    Resources::SetRoots({folder.Path});
    TranslationSystem::Instance().SetLanguage(LanguageCode::fin);
    auto* label = Element("Label")->Add<RichTextLabel>();

    // What is shown, what the script wants in English, and whether that counts as said. "20 m:
    // arkku Hopea" fits the Finnish chest line with Hopea as {0} and 20 as {1}, which gives
    // "Silver chest, 20 m" and so contains "Silver chest". A text that fits no line as a whole is
    // still searched as it stands, like Marmalade.
    const std::tuple<std::string, std::string, bool> cases[] = {
        {"Taso 12", "Level 12", true},
        {"Taso 12", "Level 1|Nothing", true},
        {"Taso 11", "Level 12", false},
        {"20 m: arkku Hopea", "Silver chest", true},
        {"Valmis!", "Ready", true},
        {"Valmis!", "Level", false},
        {"Marmalade: Valmis!", "Marmalade", true},
    };
    for (const auto& [shown, wanted, isSaid] : cases) {
        label->SetText(shown);
        EXPECT_EQ(Play("read Label " + wanted).empty(), isSaid) << shown << ", " << wanted;
    }
    // Content roots and language belong to the whole process, so later tests would otherwise see
    // the four lines above.
    UseGameContent();
    TranslationSystem::Instance().SetLanguage(LanguageCode::eng);
}

TEST_F(ScriptPlayerTest, AStationFindsLabelsThatCannotBeReadWhole) {
    auto* label = Element("Name", nullptr, {0, 0}, {100, 40})->Add<RichTextLabel>();
    label->SetAutoSize(true), label->SetMinSize(12), label->SetMaxSize(24);
    label->SetOverflow(TextOverflow::Ellipsis);
    const std::tuple<bool, std::string, std::string> cases[] = {
        {true, "Fits once it is small", ""},
        {true, "This one has far too many words for two lines of its box", "too high"},
        {true, "Donaudampfschifffahrt", "breaks a word"},
        {false, "Much too long for one line", "too wide"},
    };
    for (const auto& [wraps, text, why] : cases) {
        label->SetWrapping(wraps), label->SetText(text);
        EXPECT_THAT(WhyUnreadable(*label), why.empty() ? testing::Matcher<std::string>("") : HasSubstr(why));
    }
    // The label still holds the last text, too wide for one line, and may-cut excuses it. Each
    // Play has a player of its own, so the next script complains again.
    EXPECT_EQ(Play("may-cut Name\npicture names"), "");
    EXPECT_THAT(Play("picture names"), HasSubstr("the label Canvas/Name is"));
}
