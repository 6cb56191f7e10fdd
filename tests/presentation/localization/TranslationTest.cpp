/*
 * Checks how translation files are read and how a label turns a key into shown text. The fixture
 * writes three small language files into a temporary folder, makes it the resource root and starts
 * in Turkish. Most checks go through one label, whose text follows the key, its parameters, the
 * language and the overrides.
 */
#include "engine/data/Files.h"
#include "presentation/localization/TextEditing.h"
#include "presentation/localization/TranslatedText.h"
#include "presentation/localization/TranslationSystem.h"
#include "support/CanvasScreen.h"
#include "support/TemporaryFolder.h"

class TranslationTest : public CanvasScreen {
protected:
    TranslationTest() {
        Files::Write(Folder.Path + "/Translations/eng.txt", "Yes=yes");
        // A file that exists but holds no pair, unlike German, which has no file here at all.
        Files::Write(Folder.Path + "/Translations/fra.txt", "Nothing to be found here");
        Files::Write(Folder.Path + "/Translations/tur.txt", R"(Yes=iyi
Speed=Speed : {0}
Gain=+{0} [Rez]\n[None]
Second=A {1}
Both=\<Yes>, \<Yes>
Again=x\<Again>)");
        Resources::SetRoots({Folder.Path});
        Texts.SetLanguage(LanguageCode::tur);
        Label = Element("Label")->Add<RichTextLabel>();
        Translated = Label->Node().Add<TranslatedText>();
    }
    // The text system is a single instance that outlives the test, so it is put back here. Going
    // through Turkish makes the last call a change of language even if the test ended in English,
    // now with the game's content as the source.
    ~TranslationTest() override {
        Loop::Clear();
        Texts.SetOverrides({});
        Texts.SetLanguage(LanguageCode::tur);
        UseGameContent();
        Texts.SetLanguage(LanguageCode::eng);
    }
    std::string Shown(std::string text, std::vector<std::string> parameters = {}) {
        Translated->SetTextAndParameters(std::move(text), std::move(parameters));
        return Label->Text();
    }

    TemporaryFolder Folder;
    TranslationSystem& Texts = TranslationSystem::Instance();
    RichTextLabel* Label;
    TranslatedText* Translated;
};

TEST_F(TranslationTest, AFileIsTakenAsItStands) {
    // Line ends may be \r\n, \r or \n, and the byte order mark is dropped. The first = splits a
    // line, spaces stay, a line without = is skipped, and the later of two equal keys wins.
    const auto table = TranslationSystem::Parse("\uFEFFa=b=c\r\n k = v\rtwice=1\n\nno pair\n=empty\ntwice=2");
    EXPECT_EQ(table, (TranslationSystem::Table{{"a", "b=c"}, {" k ", " v"}, {"twice", "2"}, {"", "empty"}}));
}

TEST_F(TranslationTest, ALabelShowsKeysReferencesAndParameters) {
    // Parameters go in before references are resolved, so a reference inside a parameter is
    // translated too. A text that refers to itself is expanded 32 times and then left as it
    // stands, which keeps it from looping for ever.
    const struct {
        std::string Text;
        std::vector<std::string> Parameters;
        std::string Shown;
    } cases[] = {
        {"Gain", {"5"}, "+5 <sprite=1>\n[None]"},
        {"Speed", {}, "Speed : {0}"},
        {"Second", {"too few"}, "A {1}"},
        {"Absent", {"5"}, "!<Absent>"},
        {R"(\<Absent> and \<Yes> \<Open)", {}, R"(!<Absent> and iyi \<Open)"},
        {R"(\<Second>)", {"", R"(\<Yes>)"}, "A iyi"},
        {R"(\<Again>)", {}, std::string(32, 'x') + R"(\<Again>)"},
    };
    for (const auto& one : cases) EXPECT_EQ(Shown(one.Text, one.Parameters), one.Shown);

    // Text from outside must come through unchanged: its reference is not looked up, although the
    // same reference as a plain parameter was.
    const std::string name = NeutralizeForeignText(R"(\<Yes><size=99>)");
    EXPECT_EQ(Shown(R"(\<Second>)", {"", name}), "A " + name);
    Translated->CutColonAndParams = true;
    EXPECT_EQ(Shown("Speed"), "Speed");
    Translated->ToUpper = true;
    // Upper case follows the language: the Turkish i becomes a dotted capital.
    EXPECT_EQ(Shown("Yes"), "İYİ");
}

TEST_F(TranslationTest, ALanguageWithoutTextsGivesWayToEnglish) {
    int changes = 0;
    Texts.OnLanguageChanged.Add(Label, [&] { ++changes; });
    // The numbers are the changes told over both calls below: setting English after German adds
    // none of its own, while French and English count as two.
    const std::pair<LanguageCode, int> cases[] = {{LanguageCode::deu, 1}, {LanguageCode::fra, 2}};
    for (auto [language, told] : cases) {
        Texts.SetLanguage(LanguageCode::tur);
        Shown("Yes");
        changes = 0;
        Texts.SetLanguage(language);
        Texts.SetLanguage(LanguageCode::eng);
        EXPECT_EQ(Label->Text(), "yes");
        EXPECT_EQ(Texts.GetString("Speed"), "");
        EXPECT_EQ(changes, told);
    }
}

TEST_F(TranslationTest, ALabelCatchesUpWithItsKeyAndWithOverrides) {
    Texts.SetOverrides({.LanguageOverrides = {{LanguageCode::eng, {{"Yes", "aye"}}}}});
    // The key is written straight to the field, so the label has to notice it in the next step.
    // The English override leaves the Turkish text alone.
    Translated->Text = "Yes";
    Step();
    EXPECT_EQ(Label->Text(), "iyi");
    // A label that is off during the change of language must fetch the new text as soon as it is
    // switched on, without a step in between.
    Label->Node().SetActive(false);
    Texts.InitLanguage(int(LanguageCode::eng));
    Label->Node().SetActive(true);
    EXPECT_EQ(Label->Text(), "aye");
}
