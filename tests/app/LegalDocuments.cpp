/*
 * Tests the window for legal texts in its two roles: asking for agreement and merely showing a
 * document. The fixture collects each answer in a list, so a test sees both what was answered and
 * that nothing was. Time has to run after a request or a click, since texts come over HTTP and the
 * window takes a while to close. The later tests cover languages, late or missing texts and the
 * list of documents that is kept for one country.
 */
#include <gtest/gtest.h>

#include "app/information/LegalController.h"
#include "app/information/LegalWin.h"
#include "app/prompts/LegalChoiceHandler.h"
#include "engine/ui/Button.h"
#include "tests/support/localserver/ClientWithBackend.h"
#include "tests/support/ui/TestGamepad.h"
#include "tests/support/ui/TestWindows.h"
#include "ui/neighbours/AccountWindows.h"
#include "ui/options/OptionsController.h"

namespace {

constexpr const char* Confirm = "Frame/_buttonsContainer/_confirmlBtn";
constexpr const char* Cancel = "Frame/_buttonsContainer/_cancelBtn";
constexpr const char* Agree = "Frame/_agreeToggle";
constexpr const char* Close = "Frame/_closeBtn";

class LegalDocumentsTest : public TestWindows<ClientWithBackend> {
protected:
    // The callback only appends, so an answer given twice would show up as a second entry.
    void Ask() {
        LegalChoiceHandler::OnLegalChoice("Terms", "http://any/documents/ToS",
                                          [this](bool accepted) { answers.push_back(accepted); });
        client.Run(0.5);
    }
    // Looked up anew at each use, as the same name serves one document after another.
    Ref<SceneObject> Window() { return Manager().GetWindow("LegalWin"); }
    bool IsShown(const char* control) { return Window()->FindChild(control)->IsActive(); }
    void Click(const char* control) { client.Click(Window()->FindChild(control)); }
    size_t Requests() { return client.Calls(EndpointType::Account, "orvoGetAllLegalDocuments").size(); }
    std::string Text() { return client.TextOf(Window()->GetComponent<LegalWin>(), "viewport"); }

    std::vector<bool> answers;
};

}  // namespace

TEST_F(LegalDocumentsTest, PlayerCanConfirmOnlyWhatHeAgreesTo) {
    Ask();
    EXPECT_TRUE(Text().starts_with("<b>TERMS OF SERVICE</b>")) << Text();
    EXPECT_EQ(client.TextOf(Window()->GetComponent<LegalWin>(), "_agreeToggle"), "I have read and agree to: Terms");
    EXPECT_FALSE(IsShown(Close));

    // Confirming without agreement does nothing, and agreeing twice takes the agreement back, so
    // the second confirmation has no effect either.
    Click(Confirm);
    Click(Agree);
    Click(Agree);
    Click(Confirm);
    client.Run(0.5);
    EXPECT_TRUE(answers.empty());
    Click(Agree);
    Click(Confirm);
    client.Run(0.5);
    EXPECT_EQ(answers, std::vector{true});
    EXPECT_FALSE(Window()->IsActive());

    // The next document begins without the agreement to this one.
    Ask();
    // Had the agreement been kept, this would answer true. It is ignored, and Cancel then gives
    // the false.
    Click(Confirm);
    Click(Cancel);
    client.Run(0.5);
    EXPECT_EQ(answers, (std::vector{true, false}));
    Ask();
    // Escape neither closes the question nor answers it.
    client.PressKey(Key::Escape);
    client.Run(0.5);
    EXPECT_TRUE(Window()->IsActive());
    EXPECT_EQ(answers, (std::vector{true, false}));
}

TEST_F(LegalDocumentsTest, AGamepadsWayBackDeclines) {
    TestGamepad gamepad(client);
    gamepad.Wake();
    Ask();
    // Unlike Escape on the keyboard, this button counts as a no.
    gamepad.Press(SDL_CONTROLLER_BUTTON_B);
    client.Run(0.5);
    EXPECT_EQ(answers, std::vector{false});
}

TEST_F(LegalDocumentsTest, ReadingAnotherDocumentIsNoAnswer) {
    constexpr bool WithoutRating = false;
    Ask();
    // The text takes the place of the question in the same window. Escape leads back to the terms,
    // where the pending question can still be answered.
    AccountWindows::Get().ShowLegalText("http://any/documents/CoC", WithoutRating);
    client.Run(0.5);
    EXPECT_TRUE(Text().starts_with("<b>CODE OF CONDUCT</b>")) << Text();
    client.PressKey(Key::Escape);
    client.Run(0.5);
    EXPECT_TRUE(answers.empty());

    EXPECT_TRUE(Text().starts_with("<b>TERMS OF SERVICE</b>")) << Text();
    Click(Agree);
    Click(Confirm);
    client.Run(0.5);
    EXPECT_EQ(answers, std::vector{true});
}

TEST_F(LegalDocumentsTest, OptionsShowThemInThePlayersLanguage) {
    client.SignOn();
    LocalizationManager::SetLanguage(LocalizedLanguage::de_DE);
    struct {
        LegalTextType Type;
        const char* Title;
        bool HasRating;
    } cases[] = {{LegalTextType::EULA, "<b>LIZENZVERTRAG</b>", false},
                 {LegalTextType::PRIVACY, "<b>DATENSCHUTZERKLÄRUNG</b>", true}};
    OptionsController options;
    size_t before = Requests();
    for (const auto& [type, title, hasRating] : cases) {
        options.ShowLegalWin(type);
        client.Run(1);
        EXPECT_TRUE(Text().starts_with(title)) << Text();
        EXPECT_EQ(IsShown("Frame/_esrbLogo"), hasRating);
        EXPECT_FALSE(IsShown(Agree) || IsShown(Confirm));
        Click(Close);
        client.Run(0.5);
        EXPECT_FALSE(Window()->IsActive());
    }
    // Two documents were opened, but the list of them was fetched once.
    EXPECT_EQ(Requests() - before, 1u);
}

TEST_F(LegalDocumentsTest, LateOrMissingTextNeverStandsForAnother) {
    constexpr bool WithoutRating = false;
    client.Http.Answer("GET", "/slow", {.Body = "Slow", .Delay = 2});
    AccountWindows::Get().ShowLegalText("http://any/slow", WithoutRating);
    client.Run(0.5);
    EXPECT_TRUE(IsShown("Frame/_loadingUi"));
    AccountWindows::Get().ShowLegalText("http://any/documents/CoC", WithoutRating);
    // The slow text arrives during these 3 seconds, about 1.5 after the second request, and must
    // not replace the newer one.
    client.Run(3);
    EXPECT_TRUE(Text().starts_with("<b>CODE OF CONDUCT</b>")) << Text();
    EXPECT_FALSE(IsShown("Frame/_loadingUi"));
    AccountWindows::Get().ShowLegalText("http://any/slow", WithoutRating);
    // The text shown before must be gone while the new one is still on its way.
    client.Run(0.5);
    EXPECT_EQ(Text(), "");

    AccountWindows::Get().ShowLegalText("http://any/missing", WithoutRating);
    // The slow answer is not due yet, so the empty text comes from the missing document alone.
    client.Run(1);
    EXPECT_EQ(Text(), "");
    EXPECT_EQ(client.TakeErrors(), std::vector<std::string>{"Failure 404: http://any/missing"});
}

TEST_F(LegalDocumentsTest, DocumentsOfOneCountryAreKept) {
    client.SignOn();
    LegalController controller;
    int count = 0;
    auto load = [&](const char* country) {
        // Documents may be null, which adds nothing to the count.
        controller.LoadLegalDocuments(country, [&](const LegalController::Documents& documents) {
            count += documents ? static_cast<int>(documents->items.size()) : 0;
        });
    };
    size_t before = Requests();
    // The answer for the first country comes when the second one has been asked for, and is dropped.
    load("DE");
    load("FR");
    EXPECT_FALSE(controller.GetCachedLegalDocumentIds());
    client.Run(1);
    load("FR");
    // Four from the answer for FR and four from the kept copy, handed over at once. An answer for
    // DE that was not dropped would make it more.
    EXPECT_EQ(count, 8);
    EXPECT_EQ(Requests() - before, 2u);
    EXPECT_EQ(controller.GetCachedLegalDocumentIds(), (std::vector{1, 2, 3, 4}));
    load("DE");
    client.Run(1);
    // One country is kept at a time, so going back to DE costs a third request.
    EXPECT_EQ(Requests() - before, 3u);
}
