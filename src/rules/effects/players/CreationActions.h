#pragma once

#include <functional>

#include "config/cards/Card.h"
#include "rules/effects/ActionArguments.h"
#include "rules/history/HistoryItems.h"
#include "rules/moves/InsertPosition.h"
#include "rules/state/EnchantmentInstance.h"

// What all new cards of one creation have in common.
struct TokenCreation {
    // Whose effect creates them; may be none.
    ServerCard* Creator = nullptr;
    // None makes nothing.
    const Card* TokenCard = nullptr;
    // Shown in place of `TokenCard` unless invalid.
    UniqueResourceId PostCreationOverrideId;
    bool IsPremium = false;
    ::GameZoneType GameZoneType = ::GameZoneType::Board;
    GameZone::Position InsertionPosition;
    PlayerUniqueId NewOwnerNetId;
    // Applied to each; may be none.
    Ptr<const Enchantment> TokenBuff;
    EnchantmentList PermanentEnchantments;
    int32_t NumTokensToCreate = 1;
    // What is too much for the hand is discarded.
    bool ObeyHandLimit = true;
    int32_t AssetHash = -1;
    bool RevealState = false;
    // Where the creation is shown; may be none.
    ServerCard* CreateAtCard = nullptr;
    bool GenerateLog = true;
    ::SanitizeRule SanitizeRule = ::SanitizeRule::Default;

    // The same card once more, with its look and its permanent enchantments.
    static TokenCreation CopyOf(const ServerCard& card);
};

namespace PlayerActions {

// Answers the new cards in order of creation. Raises no trigger for cards that enter the board.
CardList ExecuteCreateTokenAtPosition(const TriggerGameState& gameState, const TokenCreation& creation,
                                      CcgRpc::HistoryType historyType);
// Gives the new cards their `TokenBuff` and writes the creation to the match's log.
void FinishTokenCreation(const TriggerGameState& gameState, CardSpan createdTokens, const TokenCreation& creation,
                         CcgRpc::HistoryType historyType);

struct CreateToken : IPlayerAction {
    PLAYER_ACTION(CreateToken, CreateToken)

    EditorCardReference CardReference;
    GameZoneType CreateInZoneType = GameZoneType::Board;
    ActionValueData NumTokens;
    // Goes on in the same lane until it is full.
    bool FillLane = false;
    ::SanitizeRule SanitizeRule = ::SanitizeRule::Default;
    ::InsertPosition InsertPosition;
    std::vector<RareAttributeDefault> RareAttributes;
    Ptr<Enchantment> TokenBuff = Make<Enchantment>();
    ::FailureCard FailureCard;
    bool MergeTokenMessages = false;
    bool RevealToken = false;

    // Also raises the triggers for cards that enter the board.
    static CardList StaticExecuteWithBuffs(const TriggerGameState& gameState, const TokenCreation& creation);

private:
    class Maker;
};

struct CreateCardFromTemplate : IPlayerAction {
    PLAYER_ACTION(CreateCardFromTemplate, CreateToken)

    EditorCardReference CardReference;
    GameZoneType CreateInZoneType = GameZoneType::Board;
    ActionValueData ManaCost;
    ActionValueData Attack;
    ActionValueData Health;
    ::InsertPosition InsertPosition;
    ::SanitizeRule SanitizeRule = ::SanitizeRule::Default;

    struct Template {
        const Card* TokenCard = nullptr;
        GameZoneType InZoneType = GameZoneType::Board;
        ::InsertPosition InsertPosition;
        int32_t ManaCost = 0;
        int32_t Attack = 0;
        int32_t Health = 0;
        std::vector<Ptr<const Enchantment>> ExtraEnchantments;
        int32_t AssetHash = -1;
        ServerCard* CreateAtCard = nullptr;
        bool GenerateLog = true;
        ::SanitizeRule SanitizeRule = ::SanitizeRule::Default;
        // Before the card is shown.
        std::function<void(ServerCard&)> OnCardCreated;
        bool RemoveBaseStatsOnChange = false;
    };
    // The new card, or none.
    static ServerCard* StaticExecute(const TriggerGameState& gameState, PlayerUniqueId playerId,
                                     const CardConditionalArguments& cardArguments, const Template& cardTemplate);
};

}  // namespace PlayerActions

namespace CardTransformUtilities {

// Creates what a card turns into. A failure card takes the place of a missing token card; otherwise the new card copies
// the enchantments and the look of `copyingCard`. Both may be none.
CardList CompleteTransformationAtPosition(const TriggerGameState& gameState, TokenCreation creation,
                                          const ServerCard* copyingCard, const FailureCard* failureCard,
                                          int32_t failurePowerValue);

}  // namespace CardTransformUtilities
