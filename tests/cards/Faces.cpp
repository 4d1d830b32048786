/*
 * Lays real cards on a table in the running client and reads back what they show: texts, statuses,
 * glows, material values and pictures. The usual path is to build a model, have the table bind it,
 * which waits for the art, and then question the view of the card; the tests about loading skip
 * that wait and look at the card in between. The pool test compares whole looks, each gathered
 * into one string. A second fixture does without the table and feeds a bare card view from a
 * scripted server, so that bundles can fail and come back.
 */
#include "assets/CardAssetManager.h"
#include "base/Files.h"
#include "base/Text.h"
#include "cards/MatchCardPool.h"
#include "cards/face/MechanicIconController.h"
#include "engine/device/Device.h"
#include "tests/cards/CardTable.h"
#include "tests/support/assets/TestBundles.h"
#include "tests/support/engine/FakeHttp.h"
#include "tests/support/engine/TestGui.h"
#include "ui/localisation/LocalizationManager.h"

namespace {

using Element = CardVisualElement;
using Layout = CardVisualLayoutType;
using Status = CardVisualStatusType;
using enum AttributeType;

// Goes through the collection in its order and makes a new model of the first card that fits, so a
// test can ask for properties instead of a name and change the model freely. Throws when nothing
// fits, so callers need not check for null.
Ptr<ClientCard> FirstWith(const std::function<bool(const Card&)>& fits) {
    for (const Ptr<Card>& card : GameManager::Instance().GetCollectionCardList()) {
        if (fits(*card))
            return CardTable::Model(card->ResourceId.UniqueName);
    }
    throw std::runtime_error("the content has no such card");
}

Ptr<ClientCard> CreatureOf(CardRarity rarity, CardSubtype colour) {
    return FirstWith([&](const Card& card) {
        return card.Rarity == rarity && card.HasSubtype(CardSubtype::Creature) && card.HasSubtype(colour);
    });
}

// Starts from the same creature each time, so that differences between the cases come from the
// attributes passed in.
Ptr<ClientCard> CreatureWith(std::initializer_list<AttributeType> attributes) {
    Ptr<ClientCard> card = CardTable::Model("gear_collector");
    for (AttributeType attribute : attributes)
        card->SetAttribute(attribute, 1);
    return card;
}

// Asks for each status by its number, so the result is in the order of the enum. Expected lists
// have to be written in that order, whatever the order of the attributes.
std::vector<Status> StatusesOf(const Ref<Card3D>& card) {
    std::vector<Status> shown;
    for (int i = 0; i < int(Status::CountOf); i++) {
        if (card->CardUI->IsStatusShown(Status(i)))
            shown.push_back(Status(i));
    }
    return shown;
}

// Everything that is drawn, with what it says.
std::string LookOf(const Ref<Card3D>& card) {
    // Parts are listed in the order in which they are found, so two looks are equal only if the
    // same parts come in the same order with the same texts. Of a label's colour just the green
    // channel goes in.
    std::string look;
    // The name of the parent tells apart renderers that have the same name, and the slash and the
    // space around a name let a search match it whole.
    for (const auto& renderer : card->Object().GetComponentsInChildren<Renderer>())
        look += renderer->Object().Parent()->Name() + "/" + renderer->Name() + " ";
    for (const auto& label : card->Object().GetComponentsInChildren<Label>())
        look += Format("'{0}' {1} ", label->Text(), label->Colour().g);
    Asset<Material> front = card->CardUI->CardBaseMeshRenderer->SharedMaterial();
    return look + Format("{0} {1} {2} {3}", front->Texture("_CardImage")->Name(), front->Keywords(),
                         front->Float("_PremiumSwitch"), front->Float("_Brightness"));
}

}  // namespace

TEST(CardFace, ShowsEachKindOfCardInItsLayout) {
    // Ten cards are laid below, which fill the 5 * 2 places; an eleventh would lie out of the
    // picture.
    CardTable table(5, 2);
    using enum CardSubtype;
    auto common = table.Lay(table.Model("night_post"));
    table.Lay(table.Model("quick_change_artist"));
    auto pair = table.Lay(table.Model("anvil_and_hammer"));
    table.Lay(table.Model("queen_orla"));
    auto longText = table.Lay(table.Model("cold_door_behind_the_last_tree_ring"), Layout::Inspection);
    auto action = table.Lay(table.Model("storm_call"));
    auto support = table.Lay(table.Model("weather_glass"));
    auto premium = CreatureOf(CardRarity::Epic, Agility);
    premium->Premium = true;
    auto shining = table.Lay(premium);
    // A card of more than one colour: only the subtypes that are colours are counted.
    table.Lay(FirstWith(
        [](const Card& card) { return std::ranges::count_if(card.Subtypes, SubtypeUtils::IsColorSubtype) > 1; }));
    auto grey = table.Lay(CreatureOf(CardRarity::Common, Endurance));
    grey->ToggleFrontGreyscale(true);
    table.TakePicture("CardFaces");

    EXPECT_EQ(table.Read(common, Element::Attack), std::to_string(common->ClientCard->GetAttributeValue(Attack)));
    EXPECT_EQ(table.Read(action, Element::Attack), "-");
    EXPECT_EQ(table.Read(support, Element::ShortSupportBanner), Localized("card.asset.label.uses", 3));
    EXPECT_NE(table.Read(longText, Element::LongDescription), table.Read(longText, Element::ShortDescription));
    EXPECT_EQ(shining->CardUI->CardBaseMeshRenderer->SharedMaterial()->Float("_PremiumSwitch"), 1);
    for (const auto& renderer : grey->Object().GetComponentsInChildren<Renderer>()) {
        const std::string& name = renderer->Name();
        // The comparison gives the expected number: 1 for Pennant1 and Bar, which turn grey, and 0
        // for Sign1, which keeps its colour.
        if (name == "Pennant1" || name == "Bar" || name == "Sign1")
            EXPECT_EQ(renderer->SharedMaterial()->Float("_Desaturation"), name != "Sign1") << name;
    }
    // Has to stop the test on failure, since the next line uses the second card.
    ASSERT_TRUE(pair->GetDoubleCardBottomCard());
    EXPECT_NE(table.Read(pair, Element::Name), table.Read(pair->GetDoubleCardBottomCard(), Element::Name));
}

TEST(CardFace, ALegendWearsTheFrameOfItsLayoutAndNoneSeenFromBehind) {
    CardTable table;
    auto legend = table.Lay(table.Model("queen_orla"));
    // Looks for the slash before and the space after the name. Without the space, LegendaryFrame
    // would also be found in LegendaryFrameForBoard, and the check that the first frame is gone
    // would fail.
    auto wears = [&](const char* frame) { return LookOf(legend).find(Format("/{0} ", frame)) != std::string::npos; };
    EXPECT_TRUE(wears("LegendaryFrame"));
    legend->SetLayoutStyle(Layout::Board);
    EXPECT_TRUE(wears("LegendaryFrameForBoard"));
    EXPECT_FALSE(wears("LegendaryFrame"));
    EXPECT_EQ(table.Read(legend, Element::Cost), "-");
    // Half a turn about z lays the card on its face, so the camera above sees the back. The card
    // gets a moment to react before it is questioned.
    legend->Transform().SetEulerAngles({0, 0, 180});
    table.Run(0.1);
    EXPECT_FALSE(wears("LegendaryFrameForBoard"));
    EXPECT_EQ(table.Read(legend, Element::Attack), "-");
}

TEST(CardFace, ASupportTellsHowManyUsesAreLeft) {
    CardTable table;
    Ptr<ClientCard> used = table.Model("weather_glass");
    // This many uses are spent, not left: of the 3 that the card starts with, 2 remain.
    used->TotalAbilityUses = 1;
    Ptr<ClientCard> creature = table.Model("kettle_ram");
    // The creature has a spent use as well, yet must show no counter. It is bound to the card that
    // has just shown one, so the counter has to be taken away again.
    creature->TotalAbilityUses = 1;
    auto card = table.Lay(table.Model("weather_glass"), Layout::Inspection);
    EXPECT_EQ(table.TextOf("SupportUseCount"), "3");
    table.Bind(card, used);
    EXPECT_EQ(table.TextOf("SupportUseCount"), "2");
    table.Bind(card, creature);
    EXPECT_FALSE(table.Find("SupportUseCount"));
}

TEST(CardFace, OneLineOfTextLeavesThePictureMoreRoomThanSeveral) {
    CardTable table;
    auto card = table.Lay(table.Model("kettle_ram"));
    // Reads the height of the rail that hangs beside the short description under the same parent.
    // The label is looked up on each call, because the card is bound to other models in between.
    auto endOfPicture = [&] {
        const Ref<Label>& text = card->CardUI->FindCardVisualElement(Element::ShortDescription)->Text;
        return text->Object().Parent()->FindChild("Rail")->Transform().LocalPosition().y;
    };
    const float below = endOfPicture();
    table.Bind(card, table.Model("night_post"));
    EXPECT_GT(endOfPicture(), below);
    table.Bind(card, table.Model("kettle_ram"));
    // Exactly the first height again: the place is worked out from the text at hand and does not
    // drift from one binding to the next.
    EXPECT_EQ(endOfPicture(), below);
}

TEST(CardFace, NumbersTellByTheirColourWhatHasChanged) {
    CardTable table;
    Ref<CardFullView> face = table.Lay(table.Model("gear_collector"))->CardUI;
    const CardStyle& style = GameManager::Instance().Config->CardSharedGraphics->DefaultCardStyle;
    struct Case {
        int Base, Most, Now;
        bool IsDebuffed;
        GenericColor Cost, Power, Health;
    };
    const auto &plain = style.AttributeRegular, &better = style.AttributeBuffed, &worse = style.AttributeDebuffed,
               &hurt = style.AttributeDamaged;
    // Cost and power compare Now with Base, in opposite senses: 5 on a base of 4 is hurt for the
    // cost but better for the power. Health also looks at Most: 2 of 5 on a base of 2 is hurt,
    // while 3 of 3 on a base of 4 is plain. The debuff outweighs a raised number: 6 on a base of 5
    // is still worse for power and health.
    for (const Case& each : {Case{4, 4, 4, false, plain, plain, plain}, Case{4, 5, 5, false, hurt, better, better},
                             Case{4, 3, 3, false, better, worse, plain}, Case{2, 5, 2, false, plain, plain, hurt},
                             Case{5, 6, 6, true, hurt, worse, worse}}) {
        face->SetCostTextAndColor(each.Base, each.Now, each.IsDebuffed);
        face->SetPowerTextAndColor(each.Base, each.Now, each.IsDebuffed);
        face->SetHealthTextAndColor(each.Base, each.Most, each.Now, each.IsDebuffed);
        auto greenOf = [&](Element element) { return face->FindCardVisualElement(element)->Text->Colour().g; };
        // Names the case in the message of a failure, as the loop runs the same three checks for
        // each.
        SCOPED_TRACE(Format("{0} of {1}, base {2}", each.Now, each.Most, each.Base));
        EXPECT_EQ(greenOf(Element::Cost), each.Cost.g);
        EXPECT_EQ(greenOf(Element::Attack), each.Power.g);
        EXPECT_EQ(greenOf(Element::Defense), each.Health.g);
    }
}

TEST(CardFace, StatusesFollowTheAttributes) {
    // Twenty cards are laid in this test, so 7 * 3 = 21 places keep them all in the picture taken
    // at the end.
    CardTable table(7, 3);
    // Some statuses push others aside: Taunt hides Cover, which shows when it stands alone, and a
    // special shackle replaces the plain one. Web wins over ice, and so does bone, while
    // PermFreeze adds its own shackle beside it. A single attribute can also bring two statuses,
    // as ImmuneToLethal does.
    const std::pair<Ptr<ClientCard>, std::vector<Status>> cases[] = {
        {CreatureWith({Taunt, Cover, Ward}), {Status::Guard, Status::Ward}},
        {CreatureWith({Cover}), {Status::Cover}},
        {CreatureWith({Freeze}), {Status::Shackle}},
        {CreatureWith({Freeze, IceFreeze}), {Status::Shackle_Ice}},
        {CreatureWith({IceFreeze, WebFreeze}), {Status::Shackle_Web}},
        {CreatureWith({IceFreeze, BoneFreeze, PermFreeze}), {Status::Shackle_Arrest, Status::Shackle_Bone}},
        {CreatureWith({ImmuneToLethal, Deathtouch}), {Status::Lethal, Status::ImmuneToLethal, Status::Immune}},
        {CreatureWith({MarkedForDeath, CannotAttack}), {Status::MarkedExecution, Status::Aura}},
    };
    for (const auto& [model, statuses] : cases)
        EXPECT_EQ(StatusesOf(table.LayInLane(model)), statuses);

    Ptr<ClientCard> collector = table.Model("gear_collector");
    collector->SetRareAttribute(RareAttributeType::GearGathererGears, 3);
    auto counting = table.LayInLane(collector);
    EXPECT_EQ(table.TextOf("GearGatherer"), "3");
    // On its way out of the lane it shows its texts, which the counter would cover.
    counting->SetLayoutStyle(Layout::Default);
    // The new layout needs a step before the statuses follow it.
    table.Step();
    EXPECT_EQ(StatusesOf(counting), std::vector<Status>());
    // The model is copied before it is silenced, because the card laid before still holds the old
    // one.
    collector = Make<ClientCard>(*collector);
    collector->Silenced = true;
    EXPECT_EQ(StatusesOf(table.LayInLane(collector)), std::vector{Status::Silence});

    // In the hand a card shows none, and enlarged only its guard.
    auto guard = CreatureWith({Taunt, Ward});
    EXPECT_EQ(StatusesOf(table.Lay(guard)), std::vector<Status>());
    // Again a copy, as the card in the hand keeps its model. The zone is now the board, so it is
    // the layout that leaves Guard alone and drops Ward.
    guard = Make<ClientCard>(*guard);
    guard->GameZoneName = GameZoneName::CreatureBoard;
    auto inspected = table.Lay(guard, Layout::Inspection);
    // Looks for something drawn beneath an object called Guard, since the status alone would not
    // prove that there is a picture of it.
    EXPECT_NE(LookOf(inspected).find("Guard/"), std::string::npos);
    EXPECT_EQ(StatusesOf(inspected), std::vector{Status::Guard});

    // There is room for three icons.
    auto crowded = table.LayInLane(CreatureWith({Charge, Drain, Regenerate, Breakthrough, Ward}));
    using Icon = UIGameMechanicTypes;
    // Five keywords go in. Three get icons, in an order of rank and not in that of the attributes,
    // and Additional stands for Charge and Drain, which found no room.
    EXPECT_EQ(crowded->CardUI->MechanicKeywordIconController->ShownMechanics(),
              (std::vector{Icon::Ward, Icon::Breakthrough, Icon::Regenerate, Icon::Additional}));

    auto legend = table.LayInLane(CreatureOf(CardRarity::Legendary, CardSubtype::Endurance));
    legend->SetGlowState(CardGlowState::Usable);
    EXPECT_TRUE(legend->CardUI->IsGlowOn(CardVisualGlowType::LegendaryUsable));
    // A new glow state replaces the one before, so the glow for Usable must go out.
    legend->SetGlowState(CardGlowState::Targetable);
    EXPECT_FALSE(legend->CardUI->IsGlowOn(CardVisualGlowType::LegendaryUsable));

    // More for the picture.
    auto ready = table.LayInLane(CreatureOf(CardRarity::Common, CardSubtype::Strength));
    ready->SetGlowState(CardGlowState::Usable);
    ready->SetCardFloatingState(true);
    table.Lay(table.Model("weather_glass", GameZoneName::SupportBoard), Layout::Board, CardPrefabType::Support)
        ->SetGlowState(CardGlowState::Usable);
    // Laid with its back towards the camera, hence the half turn.
    table.Lay(table.Model("storm_call"), Layout::BackShowing)->Transform().SetEulerAngles({0, 0, 180});
    table.Lay(table.Model("storm_call"), Layout::PlayingCard);
    auto struck = table.LayInLane(CreatureOf(CardRarity::Rare, CardSubtype::Agility));
    auto healed = table.LayInLane(CreatureOf(CardRarity::Rare, CardSubtype::Willpower));
    struck->ShowDamage(4);
    struck->SetStatusState(Status::PowerDebuff, true);
    healed->ShowHealth(3);
    healed->SetStatusState(Status::HealthBuff, true);
    // Long enough for the effects to appear and short enough that they are still there when the
    // picture is taken.
    table.Run(0.4);
    table.TakePicture("CardStatuses");
    // No call here switches the buff off: it has to end by itself.
    EXPECT_TRUE(table.Until([&] { return !healed->CardUI->IsStatusShown(Status::HealthBuff); }, 2));
}

TEST(CardFace, ALostKeywordLosesItsIconThoughTheCardStillNamesIt) {
    CardTable table;
    // Reads the icons now shown, without waiting for pictures; where these may be late, the caller
    // wraps it in Until.
    auto iconsOf = [](const Ref<Card3D>& card) {
        return card->CardUI->MechanicKeywordIconController->ShownMechanics();
    };
    using Icon = UIGameMechanicTypes;
    const std::tuple<const char*, AttributeType, Icon> rows[] = {{"ink_sprite", Ward, Icon::Ward},
                                                                 {"lamp_novice", Taunt, Icon::Guard}};
    for (const auto& [name, keyword, icon] : rows) {
        Ptr<ClientCard> card = table.Model(name);
        auto whole = table.LayInLane(card);
        // The pictures of the icons may still be on their way.
        EXPECT_TRUE(table.Until([&] { return iconsOf(whole) == std::vector{icon}; }));
        // A copy again, so that the card already laid keeps its keyword and its icon.
        card = Make<ClientCard>(*card);
        card->SetAttribute(keyword, 0);
        // The icon has been loaded for the card before, so an empty list here does not come from a
        // picture that is late.
        EXPECT_TRUE(iconsOf(table.LayInLane(card)).empty());
        // Whoever has stolen it wears the icon.
        EXPECT_EQ(iconsOf(table.LayInLane(CreatureWith({keyword}))), std::vector{icon});
    }
}

TEST(CardFace, IconsOfKeywordsStandBeforeWhatTheCardNames) {
    CardTable table;
    Ptr<ClientCard> adder = table.Model("fen_adder");
    // The card brings Lethal itself and gets Drain as an attribute. Drain has to stand first
    // although it was added later.
    adder->SetAttribute(Drain, 1);
    auto card = table.LayInLane(adder);
    const std::vector icons{UIGameMechanicTypes::Drain, UIGameMechanicTypes::Lethal};
    EXPECT_TRUE(table.Until([&] { return card->CardUI->MechanicKeywordIconController->ShownMechanics() == icons; }));
}

TEST(MatchCardPool, ACardComesBackWithNothingOfItsLastUse) {
    CardTable table;
    auto pool = Make<MatchCardPool>();
    pool->Initialize(table.Eye);
    // What two players may hold at the start, and full lanes.
    EXPECT_EQ(pool->IdleCount(CardPrefabType::Default), 38u);
    // Supports are kept apart from the other cards, with a count of their own.
    EXPECT_EQ(pool->IdleCount(CardPrefabType::Support), 8u);
    // Uses a pooled card as a match would: takes it for a zone, gives it a model and switches it
    // on. The wait for the art and the half second after it let the look settle, without which two
    // looks could differ merely by their moment.
    auto take = [&](GameZoneName zone, const Ptr<ClientCard>& model) {
        Ref<Card3D> card = pool->GetLaneCard(zone);
        card->SetCardAndRefreshVisuals(model, nullptr);
        card->Object().SetActive(true);
        table.Until([&] { return !card->IsCardArtLoading(); });
        table.Run(0.5);
        return card;
    };
    // The look of a card on its first use, to compare with at the end. This card is not given
    // back, so one fewer is idle from here on.
    const std::string asNew = LookOf(take(GameZoneName::Hand, table.Model("gear_collector")));

    auto legend = CreatureOf(CardRarity::Legendary, CardSubtype::Willpower);
    legend->Premium = true;
    legend->CurrentHealth = 1;
    legend->GameZoneName = GameZoneName::CreatureBoard;
    legend->SetAttribute(Ward, 1);
    Ref<Card3D> used;
    int resets = 0;
    // Three uses that leave as much behind as possible: a premium legend with damage and a
    // keyword, a card of another kind, and a support.
    for (const auto& model : {legend, table.Model("salt_and_pepper"), table.Model("weather_glass")}) {
        used = take(model->GameZoneName, model);
        used->SetGlowState(CardGlowState::Usable);
        used->SetProphecyActive(true);
        used->SetAnimating(true);
        used->ShowDamage(2);
        // Counts the resets. A handler that outlived its use would be called again when the same
        // card is next returned, and the sum would exceed 3.
        used->OnReset.Add([&](Card3D&) { resets++; });
        table.Run(0.2);
        pool->ReturnCard(used);
        // Given back twice on purpose: the second call must neither reset the card again nor put
        // it among the idle ones a second time.
        pool->ReturnCard(used);
    }
    EXPECT_EQ(resets, 3);
    // 38 at the start less the one taken for asNew; the three uses have all come back.
    EXPECT_EQ(pool->IdleCount(CardPrefabType::Default), 37u);
    EXPECT_FALSE(used->Animating());
    // The card returned last is handed out first. The comparison below depends on it, as it has to
    // look at a card that was used and not at a fresh one.
    ASSERT_EQ(take(GameZoneName::Hand, table.Model("gear_collector")), used);
    EXPECT_EQ(LookOf(used), asNew);
}

TEST(CardFace, IsDarkWhileItsPictureLoads) {
    CardTable table;
    auto card = table.Lay(table.Model("gear_collector"));
    // Called directly and not through Bind, which would wait until the loading is over.
    card->SetCardAndRefreshVisuals(table.Model("storm_call"), nullptr);
    auto front = [&](const char* value) { return card->CardUI->CardBaseMeshRenderer->SharedMaterial()->Float(value); };
    ASSERT_TRUE(card->IsCardArtLoading());
    EXPECT_EQ(front("_Brightness"), 0);
    ASSERT_TRUE(table.Until([&] { return !card->IsCardArtLoading(); }));
    // The art is there, but the card takes a moment to brighten.
    table.Run(0.3);
    EXPECT_EQ(front("_Brightness"), 1);
}

TEST(CardFace, PremiumCardDoesNotWaitInTheDarkForTheOthers) {
    CardTable table;
    for (bool isPremium : {false, true}) {
        auto card = table.Lay(table.Model("gear_collector"));
        auto next = table.Model("storm_call");
        next->Premium = isPremium;
        // With AutoStopLoadingSpinner off, a plain card stays dark after its art has come, until
        // it is told to go on. Nothing tells it here, so its brightness is still 0, while the
        // premium card is at 1 by itself.
        card->SetCardAndRefreshVisuals(next, nullptr, {.AutoStopLoadingSpinner = false});
        ASSERT_TRUE(card->IsCardArtLoading() && table.Until([&] { return !card->IsCardArtLoading(); }));
        // The bool serves as the expected number, 0 or 1.
        EXPECT_EQ(card->CardUI->CardBaseMeshRenderer->SharedMaterial()->Float("_Brightness"), isPremium);
    }
}

TEST(CardFace, AnUnknownCardHasNoPicture) {
    CardTable table;
    auto card = table.Lay(table.Model("gear_collector"));
    auto unknown = table.Model("storm_call");
    // Without a base card there is no picture to ask for, and the black texture has to replace the
    // one of the card shown before.
    unknown->BaseCard = nullptr;
    table.Bind(card, unknown);
    EXPECT_EQ(card->CardUI->CardBaseMeshRenderer->SharedMaterial()->Texture("_CardImage"), Texture::Black());
}

TEST(CardFace, ACardMayGoUnseenWhileItsPictureLoads) {
    CardTable table;
    Ref<SceneObject> drawer = SceneObject::Make("Drawer");
    // Inactive from the start, so the card made inside it is never seen, and its loading must run
    // all the same.
    drawer->SetActive(false);
    auto card = FXFactory::Instance()->GetCardInstance(CardPrefabType::Default, drawer.Get())->GetComponent<Card3D>();
    const RoutineHandle load = card->SetCardAndRefreshVisuals(table.Model("storm_call"), nullptr);
    ASSERT_TRUE(load.IsRunning());
    // Takes the card along while the load is still under way. The routine has to end with it
    // instead of going on with a card that is gone.
    SceneObject::DestroyNow(drawer);
    table.Run(0.1);
    EXPECT_FALSE(load.IsRunning());
}

// A card on a phone that gets its pictures from a server.
struct FetchedFace : testing::Test {
    FetchedFace() {
        // Comes before the catalogue is started: the bundles for this platform are served under
        // /android/.
        Device::SetPlatform(PlatformKind::Mobile);
        content.Write("materials/Backs/Moth.yaml", "shader: Card/Part");
        content.Write("Art/Moth.png", TestBundles::PictureFile());
        content.Pack();
        // Each packed file is answered at its path below the served folder, so
        // <folder>/android/art.bundle is found at /android/art.bundle.
        for (const std::string& file : Files::List(content.ServedFolder()))
            http.Answer("GET", file.substr(content.ServedFolder().size()), {.File = file});
        AssetBundleManager::SetSourceAssetBundleURL("http://content/");
        content.StartCatalog(client);
        client.Add<CardAssetManager>("CardAssetManager");

        auto card = SceneObject::Make("Card");
        card->SetActive(false);
        face = card->AddComponent<CardFullView>();
        // One renderer is both front and back. It starts with the shader Card/Front, so a later
        // Card/Part shows that the fetched back has arrived.
        face->CardBaseMeshRenderer = face->CardBackMeshRenderer = card->AddComponent<MeshRenderer>();
        face->CardBaseMeshRenderer->SetSharedMaterial(Make<Material>("Card/Front"));
    }

    // The line is back when this ends.
    template <class Ask>
    void WhileUnreachable(const std::string& bundle, Ask ask) {
        // A copy of the answers, taken before the bundle's own is replaced by a failure. Putting
        // it back makes the server whole again for the rest of the test.
        const HttpHandlers online = http.Handlers;
        http.Answer("GET", "/android/" + bundle, {.Status = 500});
        ask();
        // It is asked for five times in 10 s.
        client.Run(11);
        // The failure has to be reported. An empty list would mean that the bundle was never asked
        // for or that its loss went unnoticed.
        EXPECT_FALSE(client.TakeErrors().empty());
        http.Handlers = online;
    }

    TestBundles content;
    TestClient client;
    FakeHttp http;
    Ref<CardFullView> face;
};

TEST_F(FetchedFace, ABackThatCouldNotBeFetchedComesWithTheNextCard) {
    auto back = Make<CardBackData>();
    back->VisualAsset = "Backs/Moth";
    WhileUnreachable("backs.bundle", [&] { face->Art.SetCardBackData(back); });

    // The same back as before. Having been set once must not count as having it, or the fetch
    // would not be tried again.
    face->Art.SetCardBackData(back);
    EXPECT_TRUE(
        client.RunUntil([&] { return face->CardBackMeshRenderer->SharedMaterial()->ShaderName() == "Card/Part"; }));
}

TEST_F(FetchedFace, APictureThatCameForAnotherCardIsStillMissingHere) {
    auto moth = Make<Card>();
    moth->Image = "Art/Moth";
    WhileUnreachable("art.bundle", [&] { face->Art.Load(moth, {}); });
    EXPECT_TRUE(face->Art.LacksPicture());

    auto pictures = CardAssetManager::Instance()->CardImageManager;
    // Asks for the same picture on behalf of someone else, past the face, now that the server
    // answers.
    auto other = pictures->LoadCardAssets(*moth);
    EXPECT_TRUE(client.RunUntil([&] { return pictures->GetCardSprite(other) != nullptr; }));
    // The face still has the result of its own failed load; a picture that came for another
    // request does not reach it.
    EXPECT_TRUE(face->Art.LacksPicture());

    // Lets go of the failed load first, so that the next one begins anew and finds the picture.
    face->Art.DisposeAssets();
    face->Art.Load(moth, {});
    EXPECT_TRUE(client.RunUntil([&] { return !face->Art.IsLoading(); }));
    EXPECT_FALSE(face->Art.LacksPicture());
}

// Objects are looked up by name, as in the looks compared above, so a copy must carry the bare
// name of its template with nothing added.
TEST(CardFace, WhatIsAddedToACardIsNamedAsItsTemplate) {
    CardTable table;
    auto pair = table.Lay(table.Model("anvil_and_hammer"));
    EXPECT_EQ(pair->GetDoubleCardBottomCard()->Name(), "HalfCard");
    const FXFactory& factory = *FXFactory::Instance();
    SceneObject& parent = pair->Object();
    EXPECT_EQ(factory.CreateProphecyVisuals(parent)->Name(), "Prophecy");
    // at(0) throws on an empty list, so a status without any object fails the test instead of
    // reading past the end.
    EXPECT_EQ(factory.CreateStatusEffectInstances(CardPrefabType::Default, Status::Guard, parent).at(0)->Name(),
              "Guard");
    EXPECT_EQ(factory.GetCardGlow(CardPrefabType::Default, CardVisualGlowType::BasicUsable, parent).at(0)->Name(),
              "Usable");
}

TEST(CardFace, ASecondTemplateForCardsOfOneTypeIsAnErrorAndTheOthersStillLoad) {
    CardTable table;
    auto& templates = GameManager::Instance().Config->CardSharedGraphics->CardPrefabAssets;
    // The double goes in second place, with the other templates behind it. A loader that gave up
    // there would miss the last one, which is what the end of the test asks for.
    templates.insert(templates.begin() + 1, templates.front());
    FXFactory& factory = *FXFactory::Instance();
    // Drops what was loaded when the game started, so that Initialize reads the changed list from
    // its beginning.
    factory.Flush();
    factory.StartRoutine(factory.Initialize());
    // Read before the wait: the double has to be noticed as the loading starts, and reported once.
    EXPECT_EQ(table.TakeErrors().size(), 1u);
    ASSERT_TRUE(table.Until([&] { return !factory.IsLoading(); }));
    EXPECT_TRUE(factory.FindCardPrefabAsset(templates.back().Type));
}

TEST(CardFace, DevelopersSeeTheIdsOfAllCards) {
    CardTable table;
    auto model = table.Model("gear_collector");
    model->NetUid = CardNetUid(4711);
    table.Lay(model);
    // Exactly one text on the screen may be the id, so a card that wrote it twice would fail as
    // well.
    auto isShown = [] { return std::ranges::count(TestGui::Texts(), "4711") == 1; };
    EXPECT_FALSE(isShown());
    // A switch for the class and not for one card; the text appears with the next step.
    Card3D::ToggleDebugInfo();
    table.Step();
    EXPECT_TRUE(isShown());
}

TEST(CardFace, OnlyTheNewestPictureAndBackCount) {
    CardTable table;
    auto card = table.Lay(table.Model("gear_collector"));
    const CardSharedGraphics& graphics = *GameManager::Instance().Config->CardSharedGraphics;
    // In lower case, so that the spelling of the texture's name does not matter.
    auto back = [&] {
        return Text::ToLower(card->CardUI->CardBackMeshRenderer->SharedMaterial()->Texture("_MainTex")->Name());
    };
    card->SetCardBackData(graphics.FindCardBackData(CardBackType::Tide));
    // The back has to be there before the look is taken, or the look would hold whatever stood
    // there earlier.
    ASSERT_TRUE(table.Until([&] { return back() == "tide"; }));
    const std::string look = LookOf(card);

    card->SetCardBackData(graphics.FindCardBackData(CardBackType::Moon));
    card->SetCardAndRefreshVisuals(table.Model("storm_call"), nullptr);
    // Lets the loads of the moon back and the other picture begin, so that they are under way when
    // newer ones replace them.
    table.Step();
    card->SetCardBackData(graphics.FindCardBackData(CardBackType::Tide));
    table.Bind(card, table.Model("gear_collector"));
    // Gives the outdated loads time to arrive late. If one of them still counted, it would now
    // overwrite the back or the picture.
    table.Run(1);
    EXPECT_EQ(back(), "tide");
    EXPECT_EQ(LookOf(card), look);
}
