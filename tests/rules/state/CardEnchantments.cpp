/*
 * Checks how enchantments change a card's numbers and keywords, and when they end. Enchantments
 * are instances with a number of stacks that sit in lists on the card; the values seen by
 * QueryAttribute and Board follow from these lists, so a test that fills a list by hand calls
 * RecalculateEnchantments before it looks. Turns are played by calling OnStartTurn and OnEndTurn
 * in the order of a real match. Items and auras lend their changes to other cards, and these must
 * vanish with the item or be told apart when a card is silenced.
 */
#include <gtest/gtest.h>

#include "rules/state/ServerCard.h"
#include "tests/support/rules/TestMatch.h"

using enum EnchantmentAttributeModificationType;
using enum AttributeType;

static int32_t ValueOf(const ServerCard& card, AttributeType name) {
    return card.QueryAttribute(name).Value;
}

TEST(CardEnchantments, LostHealthCanKill) {
    TestMatch match;
    ServerCard& viper = match.Put("Viper");
    ServerCard& bear = match.Put("Bear", match.Opponent);
    // The first stack leaves 1 health. The next instance has two stacks and takes 2 more, which is
    // enough to kill.
    bear.CurrentHealth = 2;
    auto curse = EnchantmentUtilities::CreateEnchantment({Add, MaxHealth, -1});
    bear.AddEnchantment(match.State(), OneStack(curse, bear), &viper);
    EXPECT_FALSE(bear.IsDying());
    bear.AddEnchantment(match.State(), Make<EnchantmentInstance>(curse, 2, 0, &bear), &viper);
    EXPECT_TRUE(bear.IsDying());
    // The killer is the card given as the last argument, not the bear that the first instance
    // names.
    EXPECT_EQ(bear.KilledByCard, &viper);
    EXPECT_EQ(match.History(), "LOG_CARD_DEATH:Bear");
}

TEST(CardEnchantments, GuardAndCoverExcludeEachOther) {
    TestMatch match;
    ServerCard& wolf = match.Put("Wolf");
    wolf.AddCover(match.State(), nullptr, {});
    EXPECT_EQ(ValueOf(wolf, Cover), 1);
    // Becoming a guard takes the cover away, and the next lines show that a guard cannot get a new
    // one.
    match.Enchant(wolf, {{Set, Taunt, 1}});
    EXPECT_EQ(ValueOf(wolf, Cover), 0);
    wolf.AddCover(match.State(), nullptr, {});
    EXPECT_EQ(ValueOf(wolf, Cover), 0);

    ServerCard& bear = match.Put("Bear");
    bear.AddCover(match.State(), nullptr, {});
    // The shield makes its bearer a guard, so a keyword that is only lent drives out the cover as
    // well.
    match.Put("Shield").SetItemTarget(bear, match.Cards);
    bear.RecalculateEnchantments();
    EXPECT_EQ(ValueOf(bear, Cover), 0);
}

TEST(CardEnchantments, MagicaGainsDouble) {
    // Each doubling applies to the result of the one before: 1 point with 9 doublings gives 512,
    // not 10 or 18.
    for (auto [doublings, magica] : {std::pair{0, 1}, {1, 2}, {2, 4}, {9, 512}}) {
        TestMatch match;
        ServerCard& hero = match.Hero(match.Me);
        match.Enchant(hero, {{Set, DoubleMaxManaGained, doublings}});
        hero.AddMaxManaBuff(match.State(), 1);
        hero.RecalculateEnchantments();
        EXPECT_EQ(ValueOf(hero, MaxMana), magica) << doublings;
    }
}

TEST(CardEnchantments, SilenceLeavesPrintedNumbersAndOtherCardsAuras) {
    TestMatch match;
    ServerCard& sentry = match.Put("Sentry");
    ServerCard& source = match.Put("Rat");
    auto add = [&](EnchantmentList& list, EnchantmentAttributeModification change, const ServerCard& from) {
        list.push_back(Make<EnchantmentInstance>(EnchantmentUtilities::CreateEnchantment(change), 1, &from, &sentry));
    };
    // Permanent enchantments count as printed: the sentry's 1 attack and these 2 make the 3 that
    // it has at the end.
    add(sentry.PermanentEnchantments, {Add, Attack, 2}, source);
    add(sentry.PermanentEnchantments, {Set, Ward, 1}, source);
    add(sentry.Enchantments, {Add, MaxHealth, 3}, source);
    // One aura comes from the rat and one from the sentry itself. Silence must end only the
    // latter.
    for (const ServerCard* aura : {&source, &sentry}) {
        add(sentry.AuraEnchantments, {Add, Attack, 4}, *aura);
        // The same instance goes into both lists, as a link between the aura and its effect on the
        // numbers.
        sentry.Enchantments.push_back(sentry.AuraEnchantments.back());
    }
    sentry.RecalculateEnchantments();
    // Attack is 1 + 2 + 4 + 4 = 11 and health 4 + 3 = 7.
    EXPECT_EQ(match.Board(), "Sentry 11/7, Rat 1/1 | -");

    sentry.Silence(match.State(), &source);
    // The sentry loses its own aura and the 3 health, but keeps the permanent 2 attack and the
    // rat's 4: 1 + 2 + 4 = 7.
    EXPECT_EQ(match.Board(), "Sentry 7/4, Rat 1/1 | -");
    EXPECT_EQ(ValueOf(sentry, Taunt) + ValueOf(sentry, Ward), 0);

    // What was printed comes back with the card.
    match.Move(sentry, GameZoneType::Hand);
    EXPECT_FALSE(sentry.Silenced);
    EXPECT_EQ(ValueOf(sentry, Taunt), 1);
    EXPECT_EQ(ValueOf(sentry, Attack), 3);
}

TEST(CardEnchantments, EachExpiresAtItsMoment) {
    // Pairs a flag with the one moment that ends it, by a pointer to the member, so a new kind of
    // expiry needs only a new row.
    struct {
        bool Enchantment::* Flag;
        CullEnchantmentReason Reason;
    } cases[] = {
        {&Enchantment::ExpiresAtStartOfTurn, CullEnchantmentReason::StartOfTurn},
        {&Enchantment::ExpiresAtEndOfTurn, CullEnchantmentReason::EndOfTurn},
        {&Enchantment::ExpiresAtEndOfFight, CullEnchantmentReason::EndOfFight},
        {&Enchantment::ExpiresOnAttack, CullEnchantmentReason::OnAttack},
        {&Enchantment::ExpiresOnIncomingDamage, CullEnchantmentReason::OnIncomingDamage},
        {&Enchantment::ExpiresAtEndOfProphecy, CullEnchantmentReason::EndOfProphecy},
        {&Enchantment::ExpiresAtEndOfTurnAfterNotAttacking, CullEnchantmentReason::EndOfTurnAfterNotAttacking},
        {&Enchantment::ExpiresAtStartOfSourcesTurn, CullEnchantmentReason::StartOfSourcesTurn},
        {&Enchantment::ExpiresAfterRuneBreak, CullEnchantmentReason::AfterRuneBreak},
    };
    TestMatch match;
    ServerCard& wolf = match.Put("Wolf");
    for (auto& [flag, reason] : cases) {
        auto enchantment = EnchantmentUtilities::CreateEnchantment({Add, Attack, 1});
        (*enchantment).*flag = true;
        // The wolf carries them all at once, so a moment that ends the wrong enchantment, or too
        // many, is noticed.
        wolf.AddEnchantmentWithSorting(Make<EnchantmentInstance>(enchantment, 1, &wolf, &wolf));
    }
    size_t left = wolf.Enchantments.size();
    for (auto& [flag, reason] : cases) {
        wolf.CullExpiredEnchantments(reason, match.State());
        // Exactly one may go per moment. The macro evaluates its arguments once, so the countdown
        // is right.
        EXPECT_EQ(wolf.Enchantments.size(), --left) << ToString(reason);
        for (const Ptr<EnchantmentInstance>& instance : wolf.Enchantments)
            EXPECT_FALSE((*instance->Enchantment).*flag) << ToString(reason) << " has ended another one";
    }
}

TEST(CardEnchantments, LastForTheirNumberOfTurns) {
    TestMatch match;
    ServerCard& wolf = match.Put("Wolf");
    auto rage = EnchantmentUtilities::CreateEnchantment({Add, Attack, 2});
    rage->MaxTurns = 2;
    wolf.AddEnchantmentWithSorting(OneStack(rage, wolf));
    // Two turns means that the bonus outlives the first end of turn, 3 + 2 = 5, and goes at the
    // second.
    for (const char* board : {"Wolf 5/2 | -", "Wolf 3/2 | -"}) {
        wolf.OnEndTurn(match.Me.NetId, match.State());
        wolf.RecalculateEnchantments();
        EXPECT_EQ(match.Board(), board);
    }
}

TEST(CardEnchantments, ShackledCreaturesMissOneAttack) {
    TestMatch match;
    ServerCard& wolf = match.Put("Wolf");
    constexpr bool IsPermanent = false;
    wolf.Freeze(IsPermanent, match.State(), nullptr, FreezeType::Normal);
    // This turn's end must not free the wolf, since being shackled has not cost it an attack yet.
    wolf.OnEndTurn(match.Me.NetId, match.State());
    EXPECT_EQ(ValueOf(wolf, AttributeType::Freeze), 1) << "it could not have attacked yet";
    wolf.OnEndTurn(match.Opponent.NetId, match.State());
    wolf.OnStartTurn(match.Me.NetId, match.State());
    // The wolf has now missed a whole turn of its own, so the shackles fall at its end.
    wolf.OnEndTurn(match.Me.NetId, match.State());
    EXPECT_EQ(ValueOf(wolf, AttributeType::Freeze), 0);
}

TEST(CardEnchantments, ItemsLendTheirNumbersAndKeywords) {
    TestMatch match;
    ServerCard& wolf = match.Put("Wolf");
    ServerCard& shield = match.Put("Shield");
    match.Enchant(match.Hero(match.Me), {{Set, BuffAmplificationTracker, 1}});
    shield.SetItemTarget(wolf, match.Cards);
    wolf.RecalculateEnchantments();
    EXPECT_EQ(match.Board(), "Wolf 3/6 | -") << "3 from the shield, 1 more from the hero";
    EXPECT_EQ(ValueOf(wolf, Taunt), 1);

    match.Enchant(shield, {{Add, Attack, 2}, {Set, Ward, 1}});
    // Passes on what the shield gained while it was worn: 2 attack make the wolf 5/6, and the ward
    // is lent too.
    EXPECT_TRUE(shield.RefreshItemTarget(match.State(), Ward, 1));
    EXPECT_EQ(match.Board(), "Wolf 5/6 | -");
    EXPECT_EQ(ValueOf(wolf, Ward), 1);

    // Reading empties the history, so that the check below sees only what the removal shows.
    match.History();
    shield.RemoveItemTarget(match.State(), nullptr);
    EXPECT_EQ(match.Board(), "Wolf 3/2 | -");
    EXPECT_EQ(match.History(), "FULL_CARD_REFRESH:Wolf");
}

TEST(CardEnchantments, OnlyKeywordsOfUseAreOffered) {
    TestMatch match;
    auto offers = [&](const ServerCard& card, AttributeType keyword) {
        auto keywords = EnchantmentUtilities::GetPossibleNewKeywords(card, match.State());
        // A keyword must be offered exactly once; a duplicate would fail as well.
        return std::ranges::count(keywords, keyword) == 1;
    };
    ServerCard& wolf = match.Put("Wolf");
    EXPECT_TRUE(offers(wolf, Charge));
    // Once the wolf has seen its turn start it can attack anyway, so Charge would be of no use. A
    // wolf in hand still gains by it.
    wolf.OnStartTurn(match.Me.NetId, match.State());
    EXPECT_FALSE(offers(wolf, Charge));
    EXPECT_FALSE(offers(match.Put("Wolf", match.Opponent), Charge));
    EXPECT_TRUE(offers(match.Put("Wolf", GameZoneName::Hand), Charge));
    // The sentry is a guard already, so it is not offered the same keyword again.
    EXPECT_FALSE(offers(match.Put("Sentry"), Taunt));
    // Mobilize is offered to the item and not to the creature, so the list depends on the type of
    // card too.
    EXPECT_TRUE(offers(match.Put("Sword"), Mobilize));
    EXPECT_FALSE(offers(wolf, Mobilize));
}
