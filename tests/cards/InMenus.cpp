/*
 * Tests cards outside a match: tiles and whole cards on the canvas, card backs in the inventory,
 * the frame of a card and its movement. The helpers look up a definition by name and put copies of
 * the tile on the canvas. Tests with TestGame set up the scene or the account, let time pass with
 * Run or Until, and then look at objects by name. Those with TestClient drive a single component.
 */
#include "cards/CardFrameController.h"
#include "cards/CardMomentum.h"
#include "cards/CardTileComponentVisuals.h"
#include "engine/content/AssetCache.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/ui/Canvas.h"
#include "services/features/collection/GenericInventory.h"
#include "tests/cards/CardTable.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/windows/UIPopupWindow.h"
#include "ui/windows/WinManager.h"

namespace {

Ptr<Card> Named(std::string_view name) {
    return GameManager::Instance().Config->FindCardByUniqueName(name);
}

Ref<SceneObject> OnCanvas(const Ref<SceneObject>& object, Vector2 place) {
    object->SetParent(TestGame::Find("_dynamicUiRoot").Get(), Placement::KeepLocal);
    object->SetLayerOfTree(object->Parent()->Layer());
    object->Transform().SetLocalPosition(Vector3(place));
    return object;
}

// Tiles stand in a column 64 units apart, counted downwards: row 0 is at y 300 and row 5 at y -20.
Ref<CardTileComponentVisuals> AddTile(int row) {
    auto tile = SceneObject::Copy(AssetCache::Load<ObjectTemplate>("CardTile"));
    return OnCanvas(tile, {-700, 300 - 64 * float(row)})->GetComponent<CardTileComponentVisuals>();
}

}  // namespace

// The second and third fills follow each other with no time between them, so a picture still
// loading for weather_glass could arrive after storm_call was asked for. The tile must end with
// the card of the last call.
TEST(CardsInMenus, ARefilledTileShowsItsLastCard) {
    TestGame game;
    auto refilled = AddTile(0);
    refilled->UpdateUi(Named("storm_call"));
    ASSERT_TRUE(game.Until([&] { return game.Find("CardImage")->GetComponent<Image>()->PreservesAspect(); }));
    refilled->UpdateUi(Named("weather_glass"), {.IsGhosted = true});
    refilled->UpdateUi(Named("storm_call"));
    game.Run(1);
    EXPECT_EQ(game.Find("CardImage")->GetComponent<Image>()->Sprite()->Name(), "storm_call");
    EXPECT_EQ(game.TextOf("CardNameText"), Localized("card.storm_call.name"));
    // Only the weather_glass call asked for ghosting, so nothing of it may outlast the next call.
    EXPECT_FALSE(game.Find("ManaCostBackgroundImageGhosted"));
}

TEST(CardsInMenus, TilesAndCardsStandOnTheCanvas) {
    TestGame game;
    AddTile(0)->UpdateUi(Named("storm_call"));
    AddTile(1)->UpdateUi(Named("dragon_of_the_ninth_kettle"), {.IsPremium = true});
    AddTile(2)->UpdateUi(Named("the_long_silence"));
    EXPECT_TRUE(game.Find("CardTile/Two")) << "It has two colours.";
    AddTile(3)->UpdateUi(Named("old_stump"), {.IsGhosted = true});
    AddTile(4)->UpdateUi(Named("salt_guard"), {.IsPremium = true, .IsDouble = true});
    auto unusable = AddTile(5);
    unusable->UpdateUi(Named("night_lynx"));
    unusable->UpdateUsableUi(false);

    float x = -480;
    for (const char* name : {"queen_orla", "salt_and_pepper", "town_drum", "curfew", "ninth_bell"}) {
        auto card = OnCanvas(FXFactory::Instance()->GetCardInstance(CardPrefabType::Default, nullptr), {x, -220})
                        ->GetComponent<Card3D>();
        // The last one.
        bool showsBack = x > 600;
        // x moves on only after the place and showsBack have used it: the cards stand at -480,
        // -180, 120, 420 and 720, and just 720 exceeds 600.
        x += 300;
        card->Transform().SetLocalEulerAngles({-90, showsBack ? 180.f : 0.f, 0});
        card->Transform().SetLocalScale({65, 65, 65});
        card->SetLayoutStyle(showsBack ? CardVisualLayoutType::BackShowing : CardVisualLayoutType::Default);
        card->SetCardAndRefreshVisuals(CardTable::Model(name), nullptr);
    }
    game.Run(1);
    game.TakePicture("CardsOnCanvas");
    WinManager::Instance()->Popup()->Show({.TitleText = "Over the cards", .ConfirmBtnText = "OK"});
    game.Run(1);
    game.TakePicture("CardsUnderDialog");
}

TEST(CardsInMenus, TheBackendNamesCardBacksAsTheClientDoes) {
    TestGame game({.Prepare = [](TestGame& game) {
        // The account keeps the short name Hearth both as owned and as selected, while the client
        // lists the same back as cardback_hearth. The lookup by the selected name must still find
        // it.
        LocalServer::Account& account = game.Backend.ChangeAccount(game.Ouid);
        account.owned.items["cardback"]["Hearth"] = LocalServer::ItemOrigin::Gift;
        account.selected["cardback"] = "Hearth";
    }});
    auto selected = [] { return TestGame::Services().GenericInventory->GetSelected("cardback"); };
    ASSERT_TRUE(game.Until([&] { return !selected().empty(); }));
    EXPECT_EQ(GameManager::Instance().Config->CardSharedGraphics->FindCardBackData(selected())->Type,
              CardBackType::Hearth);
    const auto& backs = game.Services().GenericInventory->Categories().back();
    EXPECT_EQ(backs.available, (std::vector<std::string>{"cardback_default", "cardback_hearth"}));
}

TEST(CardFrameController, TheFrameSortsTheColoursAndTheTintDoesNot) {
    TestClient client;
    auto frame = SceneObject::Copy(AssetCache::Load<ObjectTemplate>("Common000/Cards/PartedFrame"));
    using enum CardSubtype;
    struct Case {
        // The frame names its colours in a fixed order: Agility comes before Strength in the first
        // list, yet StrengthAgility is expected. Creature leaves no trace in the name, and of the
        // three colours in the last case Endurance is dropped.
        std::vector<CardSubtype> Subtypes;
        const char* Frame;
        float PrimaryRed;
    };
    for (const Case& each :
         {Case{{Agility, Creature, Strength}, "StrengthAgility", 8}, Case{{Intelligence}, "Intelligence", 16},
          Case{{Endurance}, "Endurance", 128}, Case{{Strength, Neutral}, "Colourless", 171},
          Case{{}, "Colourless", 127}, Case{{Willpower, Strength, Endurance}, "StrengthWillpower", 175}}) {
        // One frame serves all cases, so finding exactly three names also shows that the parts of
        // the case before are gone.
        frame->GetComponent<CardFrameController>()->UpdateFrameState(CardFrameController::FrameLayout::Tall,
                                                                     each.Subtypes, CardRarity::Epic, false);
        std::vector<std::string> shown;
        for (const auto& part : frame->GetComponentsInChildren<Renderer>())
            shown.push_back(part->Name());
        EXPECT_EQ(shown, (std::vector<std::string>{each.Frame, "TallTextInnerFrame", "epic"}));
        EXPECT_FLOAT_EQ(frame->GetComponentInChildren<MeshRenderer>()->Properties().Colour("_PrimaryColor").r * 255,
                        each.PrimaryRed);
    }
}

TEST(CardMomentum, ACardLeansIntoItsWayUntilItsSpeedIsSpent) {
    TestClient client;
    auto card = SceneObject::Make("Card")->AddComponent<CardMomentum>();
    card->SetTarget({20, 0, 0});
    client.Step();
    EXPECT_GT(card->Transform().Up().x, 0.05f);
    client.Run(1);
    EXPECT_NEAR(card->Transform().Position().x, 20, 0.1);

    // The target has been reached, so a card put back at the origin must stay there: 0.2 seconds
    // later x is still exactly 0.
    card->Transform().SetPosition({});
    client.Run(0.2);
    EXPECT_EQ(card->Transform().Position().x, 0);
}

TEST(CardMomentum, ACardShowsItsBackUntilItHasNoTarget) {
    TestClient client;
    auto card = SceneObject::Make("Card")->AddComponent<CardMomentum>();
    constexpr bool ShowsBack = true;
    card->QueueTarget({0, 0, 5}, ShowsBack);
    client.Step();
    EXPECT_LT(card->Transform().Up().y, -0.9f);
    // The rotation is read with no step in between, so ClearTarget itself has to set the card
    // upright.
    card->ClearTarget();
    EXPECT_EQ(card->Transform().Rotation(), Quaternion::Identity);
}
