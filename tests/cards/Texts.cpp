/*
 * Tests how card texts are filled in and what a ClientCard makes of its sources.
 * ParseStringDynamicTags takes its values either from a ClientCard, if need be with its owner's
 * state, or from the bare definition, so the main table runs every text both ways. Another test
 * lays the results into the card face in each language and measures them. The rest check the
 * keyword line and cards built from history messages.
 */
#include "cards/ClientPlayerState.h"
#include "cards/text/CardKeywords.h"
#include "cards/text/CardTextTags.h"
#include "tests/cards/CardTable.h"
#include "ui/localisation/LocalizationManager.h"

using namespace DynamicTextUtilities;

TEST(CardTexts, TagsAreResolved) {
    TestGame game;
    // A copy, so that the assignments below do not change the definition that the configuration
    // hands out.
    auto definition = Make<Card>(*GameManager::Instance().Config->FindCardByUniqueName("gear_collector"));
    using Method = DynamicTextMethods;
    // The numbers in a text point to these tags: 1 is Attack (7 on the card, 4 by definition), 2
    // is a counter (3 on the card, unset by definition) and 3 is the owner's action level (2).
    definition->DynamicTextAssignments = {
        {.Tag = 1, .CardAttribute = AttributeType::Attack},
        {.Tag = 2, .Method = Method::CardRareAttribute, .CardRareAttribute = RareAttributeType::GenericCounter1},
        {.Tag = 3, .Method = Method::ShoutLevel},
    };
    ClientCard card(definition);
    card.SetAttribute(AttributeType::Attack, 7);
    card.SetRareAttribute(RareAttributeType::GenericCounter1, 3);
    // It came with a card that this one has been.
    card.Enchantments = {{.TagReferences = {{EditorCardReference(card.CardId), 13}}}};
    ClientPlayerState owner;
    owner.Attributes[AttributeType::TurnCount] = 3;
    owner.ActionLevels[card.CardId] = 2;

    struct Case {
        const char* Text;
        std::string InMatch;
        std::string ByDefinition;
    };
    const std::string named = Localized("card.gear_collector.name") + " 12 " + Localized("common.dialog.ok");
    // Some rows worked out: in the match tag 1 is 7 and tag 3 is 2, so neither 1<5 nor 3>5 holds
    // and the text is high; by definition 4<5 holds and gives low. Tag 2 equals null only by
    // definition, and tag 9, which has no assignment, does so both ways. The escaped comma stands
    // inside an argument that a bare one would end. What cannot be read as a tag is printed
    // without its brackets, as var:x,y is.
    const Case cases[] = {
        {"[var:1,power] [add:1,1]", "7 8", "4 5"},
        {"[add:2,1]", "<b><color=#00FF00>4</color></b>", "<b><color=#00FF00>1</color></b>"},
        {"[if:3=2,a&#44; [var:1,x],b]", "a, 7", "b"},
        {"[if:2=null,none][if:9=null,!]", "!", "none!"},
        {"[if:1<5|3>5,low,high]", "high", "low"},
        // In every text, 10140 stands for the card's own name.
        {"[var:10140,name] [12] [common.dialog.ok]", named, named},
        {"[var:13,name]", "<b><color=#00FF00>" + Localized("card.gear_collector.name") + "</color></b>", "-1"},
        {"[wax:<color=#FF0000>[var:1,x]</color>] [wane:b]", "<color=#808080>7</color> b", "<color=#FF0000>4</color> b"},
        {"[wax:a<color=#F]", "<color=#808080>a</color>", "a<color=#F"},
        {"[var:x,y] [if:1,a] [if:?>1,b,c] [if:1>]", "var:x,y a b if:1>", "var:x,y a b if:1>"},
    };
    for (const Case& each : cases) {
        EXPECT_EQ(ParseStringDynamicTags(each.Text, {.ClientCard = &card, .PlayerState = &owner}), each.InMatch);
        EXPECT_EQ(ParseStringDynamicTags(each.Text, {.Card = definition.Get()}), each.ByDefinition);
    }
}

TEST(CardTexts, ATextThatLeadsBackToItselfIsCutShort) {
    TestGame game;
    auto definition = Make<Card>(*GameManager::Instance().Config->FindCardByUniqueName("gear_collector"));
    const ClientCard card(definition);
    definition->NameKey = {};
    // The name holds itself twice, so every level doubles the copies: ten levels give 1023 times
    // the word and its space, or 6138 characters, and eleven already 12282. Staying below 10000
    // shows that the descent stops early.
    definition->Name = "again [var:10140,name][var:10140,name]";
    EXPECT_LT(ParseStringDynamicTags(definition->Name, {.ClientCard = &card}).size(), 10'000u);
    EXPECT_TRUE(game.HasLogged("leads back to itself"));
}

TEST(CardTexts, AllAreResolvedAndFitTheirCardsInEveryLanguage) {
    CardTable game;
    Ref<CardFullView> face = game.Lay(game.Model("curfew"))->CardUI;
    for (const EnumInfo::Member& language : DescribeEnum(LocalizedLanguage()).Members()) {
        if (LocalizationManager::GetCultureName(LocalizedLanguage(language.Value)).empty())
            continue;
        LocalizationManager::SetLanguage(LocalizedLanguage(language.Value));
        ASSERT_TRUE(game.Until([] { return !LocalizationManager::IsLoading(); }));
        for (const Ptr<Card>& definition : GameManager::Instance().GetCollectionCardList()) {
            ClientCard card(definition);
            std::string text = ParseStringDynamicTags(GetFixedUpCardDescription(*definition), {.ClientCard = &card});
            // Remains of failed tags: a bad tag can lose its brackets and leave its inside, such
            // as var:1, and a missing value shows as -1.
            for (std::string_view rest : {"[", "]", "var:1", "add:1", "if:1", ">-1<"})
                EXPECT_EQ(text.find(rest), std::string::npos) << language.Name << ": " << text;
            face->SetCardData(nullptr, Make<ClientCard>(card), nullptr, nullptr, {.LoadSynchronously = true});
            for (bool isInRow : {true, false}) {
                face->SetIsInRow(isInRow);
                for (const Ref<Label>& label : face->Object().GetComponentsInChildren<Label>()) {
                    // The text and the layout have just changed, so the label is brought up to
                    // date before it is measured.
                    Rect used = label->UpToDate().TextBounds();
                    Vector2 room = label->Rectangle().Size();
                    EXPECT_TRUE(used.width <= room.x + 1 && used.height <= room.y + 1)
                        << language.Name << (isInRow ? " in the hand: " : ": ") << label->Text();
                }
            }
            // The face writes the keywords itself.
            for (AttributeType keyword : CardKeywords::GetKeywordList(card, GetKeywordListOption::Active)) {
                // The line ends with a break, so one is added to the text as well; otherwise a
                // text made of the keyword alone would slip through.
                std::string line = "<b>" + Localized(CardKeywords::GetKeywordTitleLocKey(keyword)) + "</b><br>";
                EXPECT_FALSE((text + "<br>").starts_with(line)) << language.Name << ": " << text;
            }
        }
    }
}

TEST(CardTexts, TheKeywordLineTellsWhatWasGainedAndLost) {
    TestGame game;
    Ptr<ClientCard> card = CardTable::Model("old_stump");
    card->SetAttribute(AttributeType::Regenerate, 0);
    card->SetAttribute(AttributeType::Rally, 3);
    card->SetAttribute(AttributeType::Cover, 1);
    auto name = [](AttributeType keyword) { return Localized(CardKeywords::GetKeywordTitleLocKey(keyword)); };
    const std::string rally = name(AttributeType::Rally), guard = name(AttributeType::Taunt);
    // Gained keywords come first in green, here Rally with its value, then lost ones in grey, here
    // Regenerate set to 0, then Taunt in a third colour. Cover gets no entry of its own.
    EXPECT_EQ(CardKeywords::GenerateKeywordStringForClientCard(*card, {.TrailingNewLine = true}),
              "<b><color=#00FF00>" + rally + "</color></b> 3, <b><color=#808080>" + name(AttributeType::Regenerate) +
                  "</color></b>, <b><color=#E9E0CD>" + guard + "</color></b>\n");
    EXPECT_EQ(CardKeywords::GetKeywordList(*card, GetKeywordListOption::Removed),
              std::vector{AttributeType::Regenerate});

    // On a silenced card Regenerate is no longer listed even as lost, and Taunt counts as added
    // just like Rally.
    card->Silenced = true;
    EXPECT_EQ(CardKeywords::GenerateKeywordStringForClientCard(*card, {.DontColorize = true}), rally + " 3, " + guard);
    EXPECT_EQ(CardKeywords::GetKeywordList(*card, GetKeywordListOption::Added),
              (std::vector{AttributeType::Rally, AttributeType::Taunt}));
}

TEST(ClientCard, TakesWhatTheHistoryTellsAndNothingElse) {
    TestGame game;
    Ptr<Card> gate = GameManager::Instance().Config->FindCardByUniqueName("cold_door_behind_the_last_tree_ring");
    CcgRpc::HistoryCard told;
    told.set_card_id(gate->ResourceId.Id);
    // Names and values are paired by position: the gate level gets 4, the numbers -1 and 5000 get
    // 1 each, and Attack is left without a value.
    for (int32_t name : {int32_t(AttributeType::UmbrathGateLevel), -1, 5000, int32_t(AttributeType::Attack)})
        told.add_affected_attribute_name(name);
    // The last name has none.
    for (int32_t value : {4, 1, 1})
        told.add_affected_attribute_value(value);
    // Each enchantment gives a new colour and the later one wins: Agility alone remains, at the
    // end of the subtypes.
    for (CardSubtype colour : {CardSubtype::Strength, CardSubtype::Agility})
        told.add_enchantments()->add_new_color_subtypes(int32_t(colour));
    told.add_componentcards()->set_card_net_uid(9);

    const ClientCard card(told);
    EXPECT_FALSE(card.HasAttribute(AttributeType::Attack));
    EXPECT_FALSE(card.HasAttribute(AttributeType::MaxHealth));
    EXPECT_EQ(card.GetBaseAttributeValue(AttributeType::MaxHealth), 4);
    EXPECT_FALSE(card.HasCardSubtype(CardSubtype::Strength));
    EXPECT_EQ(std::ranges::count_if(card.GetCardSubtypes(), SubtypeUtils::IsColorSubtype), 1);
    EXPECT_EQ(card.GetCardSubtypes().back(), CardSubtype::Agility);
    // A copied card is to have component cards of its own, so net uid 9 in the copy must not lead
    // to the object that the first card holds.
    EXPECT_NE(ClientCard(card).GetComponentCardByNetUid(9), card.GetComponentCard(0));
}

TEST(ClientCard, IsAsStrongAsTheCardThatItLooksLike) {
    TestGame game;
    const auto find = [](const char* name) { return GameManager::Instance().Config->FindCardByUniqueName(name); };
    CcgRpc::HistoryCard told;
    told.set_card_id(find("abomination")->ResourceId.Id);
    told.set_override_card_id(find("nosy_postman")->ResourceId.Id);
    EXPECT_EQ(ClientCard(told).GetBaseAttributeValue(AttributeType::ManaCost), 4);
}

TEST(ClientCard, AGateGrowsMorePreciousWithItsLevel) {
    TestGame game;
    ClientCard card(GameManager::Instance().Config->FindCardByUniqueName("cold_door_behind_the_last_tree_ring"));
    using enum CardRarity;
    // Levels 3 and 4 stand on either side of the step to Rare. One card goes through all levels,
    // so its rarity has to follow each SetAttribute.
    for (auto [level, rarity] : {std::pair{0, Common}, {3, Common}, {4, Rare}, {9, Epic}, {15, Legendary}}) {
        card.SetAttribute(AttributeType::UmbrathGateLevel, level);
        EXPECT_EQ(card.GetRarity(), rarity) << level;
    }
}
