/*
 * Declares the settings and entry points of the effects that raise, lower, set, swap or stack the
 * numbers on cards. Each struct is an ICardAction registered through CARD_ACTION, and its fields
 * hold what content may set, with defaults for the rest. Some carry a ready-made enchantment,
 * while others describe the change by attribute, kind of modification and value. Buff and
 * StackingBuff also have static functions that take their input as arguments, so other code can
 * use them without building an action.
 */
#pragma once

#include <optional>

#include "config/effects/Enchantment.h"
#include "rules/effects/ActionArguments.h"
#include "rules/history/HistoryItems.h"

// Change a card's numbers, always by enchantments.
namespace CardActions {

struct Buff : ICardAction {
    CARD_ACTION(Buff, Buff)
    // Which list of the card an enchantment goes to.
    NESTED_ENUM(EnchantmentType, int32_t, Normal, Permanent, Both);

    // The leading colons are needed because the field has the same name as its type. It starts
    // with a default enchantment of its own instead of a null pointer.
    Ptr<::Enchantment> Enchantment = Make<::Enchantment>();
    bool IgnoreInClientLog = false;
    ::SanitizeRule SanitizeRule = ::SanitizeRule::Default;
    bool SimultaneousFx = false;

    // How a buff is shown.
    struct Display {
        // Each member has a default, so a caller names only what differs: `{.SkipLogging = true}`
        // keeps null here, -1 as the hash and no history type. Designated initializers must follow
        // the declaration order, so moving members can break callers.
        PlayerState* ActingPlayerState = nullptr;
        int32_t AssetHash = -1;
        // Cards that no player looks at are brought up to date without the visual effect.
        bool OnlyFxForVisualZones = false;
        bool IgnoreClientLog = false;
        bool SkipLogging = false;
        ::SanitizeRule SanitizeRule = ::SanitizeRule::Default;
        // `ACTION_BUFF` without one.
        std::optional<CcgRpc::HistoryType> HistoryType;
    };
    // Being static, this can't see the fields above, so the caller passes the enchantment, the
    // list and the display. Buff has no EnchantmentType field, which leaves that choice to the
    // calling code.
    static void StaticExecute(const TriggerGameState& gameState, ServerCard* actingCard, CardSpan targets,
                              const Ptr<const ::Enchantment>& enchantment, EnchantmentType enchantmentType,
                              const Display& display);
    // Gets neither the enchantment nor the acting card, so what it logs has to come from the
    // targets, the display and the game state.
    static void LogToHistory(const TriggerGameState& gameState, CardSpan targets, const Display& display);

    // A snapshot of one card's mana numbers. It is held by value, so a later buff can't alter one
    // already taken.
    struct BuffQuestData {
        int32_t MaxManaValue = 0;
        int32_t ManaCostValue = 0;
    };
    // Call it once before the enchantment is applied and once after, because the old numbers can't
    // be read back from the changed card.
    static BuffQuestData GatherBuffQuestData(const ServerCard& target);
    // Compares two snapshots of the same card, such as a ManaCostValue of 5 before and 3 after.
    // Both parameters have the same type, so swapping them compiles and reverses the change.
    static void ExecuteQuestEvents(const BuffQuestData& beforeBuff, const BuffQuestData& afterBuff,
                                   const TriggerGameState& gameState, ServerCard* actingCard, ServerCard& targetCard);
};

// Has the same settings and defaults as Buff, but no static entry point.
struct SetOnBoardStats : ICardAction {
    CARD_ACTION(SetOnBoardStats, Buff)

    Ptr<::Enchantment> Enchantment = Make<::Enchantment>();
    bool IgnoreInClientLog = false;
    ::SanitizeRule SanitizeRule = ::SanitizeRule::Default;
    bool SimultaneousFx = false;
};

struct BuffAttributeToValue : ICardAction {
    CARD_ACTION(BuffAttributeToValue, Buff)

    AttributeType AttributeName = AttributeType::None;
    EnchantmentAttributeModificationType ModificationType = EnchantmentAttributeModificationType::Add;
    ActionValueData Value;
    bool EvalPerTarget = false;
    // A bool has two states, so content can't choose here among all three values of
    // Buff::EnchantmentType.
    bool Permanent = false;
    bool UseItemWielderAsSelf = false;
    LocalizedStringKey DisplayTitle;
    LocalizedStringKey DisplayText;
    bool IgnoreInClientLog = false;
};

// Changes the attribute that the trigger is about.
struct BuffTriggerAttributeToValue : ICardAction {
    // Offers no attribute name to content. Compared with BuffAttributeToValue it adds a sanitize
    // rule and MergeFx.
    CARD_ACTION(BuffTriggerAttributeToValue, Buff)

    EnchantmentAttributeModificationType ModificationType = EnchantmentAttributeModificationType::Add;
    ActionValueData Value;
    bool EvalPerTarget = false;
    bool Permanent = false;
    bool UseItemWielderAsSelf = false;
    LocalizedStringKey DisplayTitle;
    LocalizedStringKey DisplayText;
    bool IgnoreInClientLog = false;
    ::SanitizeRule SanitizeRule = ::SanitizeRule::Default;
    bool MergeFx = false;
};

// The amount differs by target, so there is no value to set: with Add, a target with 4 attack
// gains 4 of ToAttributeName and one with 2 attack gains 2.
struct BuffAttributeByAttack : ICardAction {
    CARD_ACTION(BuffAttributeByAttack, Buff)

    AttributeType ToAttributeName = AttributeType::None;
    EnchantmentAttributeModificationType ModificationType = EnchantmentAttributeModificationType::Add;
    // Stored by content and never read: the amount is the target's attack.
    AttributeType FromAttributeName = AttributeType::None;
    bool Permanent = false;
    bool UseItemWielderAsSelf = false;
    LocalizedStringKey DisplayTitle;
    LocalizedStringKey DisplayText;
    bool IgnoreInClientLog = false;
};

// Takes the settings of BuffAttributeByAttack without the unread source attribute.
struct BuffAttributeByHealth : ICardAction {
    CARD_ACTION(BuffAttributeByHealth, Buff)

    AttributeType ToAttributeName = AttributeType::None;
    EnchantmentAttributeModificationType ModificationType = EnchantmentAttributeModificationType::Add;
    bool Permanent = false;
    bool UseItemWielderAsSelf = false;
    LocalizedStringKey DisplayTitle;
    LocalizedStringKey DisplayText;
    bool IgnoreInClientLog = false;
};

// Content gives a direction but no number, so the figure has to be found when the action runs.
struct BuffStatsToEqual : ICardAction {
    CARD_ACTION(BuffStatsToEqual, Buff)
    NESTED_ENUM(BuffDirection, int32_t, Lowest, Highest);

    BuffDirection Direction = BuffDirection::Lowest;
    bool Permanent = false;
    LocalizedStringKey DisplayTitle;
    LocalizedStringKey DisplayText;
    bool IgnoreInClientLog = false;
};

struct SwapCombatStats : ICardAction {
    CARD_ACTION(SwapCombatStats, Buff)
};

// SkipLogging is a setting of the action itself here, while Buff has it only in Display.
struct Debuff : ICardAction {
    CARD_ACTION(Debuff, Debuff)

    Ptr<::Enchantment> Enchantment = Make<::Enchantment>();
    bool SkipLogging = false;
    ::SanitizeRule SanitizeRule = ::SanitizeRule::Default;
};

struct StackingBuff : ICardAction {
    CARD_ACTION(StackingBuff, Buff)

    Ptr<::Enchantment> Enchantment = Make<::Enchantment>();
    // An expression to be evaluated when the action runs, not a fixed number.
    ActionValueData StackCount;
    ::SanitizeRule SanitizeRule = ::SanitizeRule::Default;

    // Handles one card and takes the count as a plain number, so the caller must first choose a
    // valid target and evaluate StackCount.
    static void StaticExecuteSingleTarget(const TriggerGameState& triggerGameState, ServerCard* actingCard,
                                          ServerCard& validTarget, const Ptr<const ::Enchantment>& enchantment,
                                          int32_t stackCount);
};

struct StackingDebuff : ICardAction {
    CARD_ACTION(StackingDebuff, Debuff)

    Ptr<::Enchantment> Enchantment = Make<::Enchantment>();
    ActionValueData StackCount;
    ::SanitizeRule SanitizeRule = ::SanitizeRule::Default;
};

// One stack for each keyword that the target has.
struct DrustaneBuff : ICardAction {
    // There is no StackCount to set, since the target decides it: three keywords give three
    // stacks.
    CARD_ACTION(DrustaneBuff, Buff)

    Ptr<::Enchantment> Enchantment = Make<::Enchantment>();
    ::SanitizeRule SanitizeRule = ::SanitizeRule::Default;
};

// The value is reset when the card leaves play or becomes another one.
struct ModifyRareAttribute : ICardAction {
    CARD_ACTION(ModifyRareAttribute, ModifyAttribute)

    EnchantmentAttributeModificationType ModificationType = EnchantmentAttributeModificationType::Add;
    // Uses a different enumeration from the AttributeType of the other actions, so their
    // attributes can't be named here.
    RareAttributeType AttributeName = RareAttributeType::None;
    ActionValueData Value;
    bool NoLogForClient = false;
};

}  // namespace CardActions
