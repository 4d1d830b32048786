#include "rules/effects/Registries.h"

#include "rules/effects/NamedRequirements.h"
#include "rules/effects/cards/ChoiceActions.h"
#include "rules/effects/cards/DamageActions.h"
#include "rules/effects/cards/HealthAndRemovalActions.h"
#include "rules/effects/cards/ItemActions.h"
#include "rules/effects/cards/KeywordActions.h"
#include "rules/effects/cards/MechanicActions.h"
#include "rules/effects/cards/MoveActions.h"
#include "rules/effects/cards/PresentationActions.h"
#include "rules/effects/cards/StatActions.h"
#include "rules/effects/cards/TransformActions.h"
#include "rules/effects/cards/TreasureHuntActions.h"
#include "rules/effects/cards/TriggerAndLinkActions.h"
#include "rules/effects/conditions/CollectionTests.h"
#include "rules/effects/players/CardMoveActions.h"
#include "rules/effects/players/CreationActions.h"
#include "rules/effects/players/DrawActions.h"
#include "rules/effects/players/FabricateActions.h"
#include "rules/effects/players/InvadeAction.h"
#include "rules/effects/players/MatchFlowActions.h"
#include "rules/effects/players/PlayerStateActions.h"

template <class Interface, class... Members>
static const ClassList<Interface>& ListOf() {
    static const ClassList<Interface> list{Ptr<const Interface>(new Members)...};
    return list;
}

namespace CardActions {

const ClassList<ICardAction>& StaticClassList() {
    return ListOf<ICardAction, Damage, Heal, Destroy, Cover, RemoveCover, Freeze, Buff, Debuff, StackingBuff,
                  StackingDebuff, SetOnBoardStats, BuffAttributeToValue, BuffTriggerAttributeToValue,
                  BuffAttributeByAttack, BuffAttributeByHealth, BuffStatsToEqual, RemovePermanentEnchantments,
                  ModifyRareAttribute, DistributeDamageRandomly, Fight, Drain, ReturnToHand, ReturnToHandNewOwner,
                  ReturnToBoard, ReturnToBoardNewOwner, ReturnToDeck, ReturnToDeckNewOwner, MoveToView, Banish, Consume,
                  TransformCard, ChangeCard, Silence, PrepareAssemble, BuildCustomUiServerCards, ChangeLane,
                  SwapPositions, CheckTreasureHunt, GiveRandomKeywords, CopyKeyword, CopyAllKeywords, CopyItems,
                  EquipItem, EquipNewItem, AddHanger, PrepareRally, Rally, PayExaltCost, RunDirectTrigger,
                  RunDirectTriggerOfTarget, KestrithSpymasterSummon, PellwynOrthesaResolve, CreateLink,
                  RemoveLinksByType, DrustaneBuff, Devour, ProgressRandomTreasureHunt, AddTriggerToPendingQueue,
                  AddTriggerToActiveQueue, CreateTokenRelativeToCardOnCreatureBoard, EquipItemToSelectedCreature,
                  UpdateItemEnchants, PrepareFerrowin, ResolveFerrowin, PrepareDrawFromDeck, PrepareChooseFromGraveyard,
                  IncrementQuestProgress, ManyKinChampionChoose, SwapCombatStats, PlayCustomFx, TriggerIconFx,
                  ProcessDiscards, PlaySuccessVO, PlayFailureVO, BrumondPickValue, ChangeCardLaneType, SplitDoubleCard,
                  SetLogMessageSourceCard, ReturnToDiscardNewOwner, SetRevealedState, SetPremiumState>();
}

}  // namespace CardActions

namespace PlayerActions {

const ClassList<IPlayerAction>& StaticClassList() {
    return ListOf<IPlayerAction, SetMana, ModifyMana, DrawCards, DrawAndPlayCard, DrawAndPlayMultipleCards, RevealCards,
                  CustomDrawFromDeck, CustomSummonToBoard, CustomReturnToHand, CustomBanishAll, RefreshHand,
                  CreateToken, CreateCardFromTemplate, ShuffleCardsInZone, StackDeck, MoveCards, SetAttribute,
                  ModifyRareAttribute, ModifyMatchStat, DamageAvatarOfPlayer, BreakRunesOfPlayer, IncrementShoutLevel,
                  HealRunes, WinGame, LoseGame, ChangeLaneType, Invade, BuildCustomUiCards, Fabricate,
                  CompleteFabricate, ToggleDoinkers, ShowDialogue, VizozIrov, ChangePlayerInfo, RandomizePlayerAvatar,
                  CopyZoneToOtherPlayer, PlayCustomFx, RaiseHorde>();
}

}  // namespace PlayerActions

namespace CardRequirements {

const ClassList<ICardRequirement>& StaticClassList() {
    return ListOf<
        ICardRequirement, EventRoleRequirement, SubtypeRequirement, ZoneRequirement, CurrentHealthValue, AttributeValue,
        RareAttributeValue, RelationshipRequirement, LaneTypeRequirement, LaneTypeCountRequirement, SameLaneRequirement,
        IsDyingRequirement, LaneRequirement, CardPositionRequirement, ItemRequirement, CardsInLaneRequirement,
        HasTriggerTypeRequirement, NumTimesAbilityUsedRequirement, HasSameNameRequirement,
        LaneHasOpenCreatureSpotRequirement, IsUniqueRequirement, IsLegendaryRequirement, IsEquippedWithRequirement,
        IsEquippedRequirement, MayAttackRequirement, DamagedRequirement, WeakenedRequirement, SilencedRequirement,
        AloneInLaneRequirement, LinkedToRequirment, SubtypeCountRequirement, HasTreasureHuntRequirement,
        HasItemSubtypeEquippedRequirement, HasStandardKeywordRequirement, HasAllStandardKeywordsRequirement,
        TurnsInZoneRequirement, MatchesCardRequirement, IsDamageActionRequirement, CheckActionLevelRequirement,
        ActionCountThisTurnRequirement, ZoneHasRoomRequirement, ZoneTypeHasRoomRequirement, IsDiscardCopyRequirement,
        PreviousZoneRequirement, StartedInCurrentOwnersDeckRequirement, EnteredDiscardThisTurnRequirement,
        SummonedThisTurnRequirement, IsRevealedRequirement>();
}

}  // namespace CardRequirements

namespace PlayerRequirements {

const ClassList<IPlayerRequirement>& StaticClassList() {
    return ListOf<IPlayerRequirement, PlayerEventRoleRequirement, PlayerAttributeValueRequirement,
                  PlayerRareAttributeValueRequirement, PlayerAttributeComparisonRequirement,
                  PlayerHealthComparisonRequirement, PlayerCountOfSubtypeInZonetypeRequirement,
                  PlayerCountOfCardsInZonetypeRequirement, PlayerCurrentTurnRequirement,
                  PlayerTopCardSubtypeInZoneRequirement, PlayerNumCardsInHandRequirement, HasCreaturesRequirement,
                  PlayerHasOpenCreatureSpot, PlayerIsHuman, PlayerIsMulliganDoneRequirement,
                  PlayerCompletedChapterEvent, PlayerCanFireSweepRequirement, PlayerCountOfJournalEventsRequirement,
                  PlayerCountOfCardsRequirement, PlayerHasCreatureInLanesRequirement, PlayerHasCreatureLanesRequirement,
                  PlayerFullHandRequirement, PlayerStartingDeckAttributeCountRequirement, PlayerWaxWaneRequirement,
                  PlayerNumOpenCreatureSpotsRequirement, OpenTheGatesRequirement>();
}

}  // namespace PlayerRequirements

namespace LaneRequirements {

const ClassList<ILaneRequirement>& StaticClassList() {
    return ListOf<ILaneRequirement, LaneCardCountRequirement, LaneFullRequirement, LaneOwnerRequirement,
                  LaneIndexRequirement, RelativeCardCountRequirement, CityGatesRequirement, LaneTypeRequirement>();
}

}  // namespace LaneRequirements

namespace TriggerRequirements {

const ClassList<ITriggerRequirement>& StaticClassList() {
    return ListOf<ITriggerRequirement, TriggerValue, TriggerHuntValue, TriggerAttribute, TriggerAttributeIsKeyword>();
}

}  // namespace TriggerRequirements

namespace LaneCardRequirements {

const ClassList<ILaneCardRequirement>& StaticClassList() {
    return ListOf<ILaneCardRequirement, CardInLaneRequirement>();
}

}  // namespace LaneCardRequirements

namespace CardSelectors {

using namespace CardConditionals;

const ClassList<ICardConditionalExpression>& StaticClassList() {
    return ListOf<ICardConditionalExpression, Relationship, Subtype, CardRoleType, Zone, InSameLane, AttributeValue,
                  RareAttributeValue, InTargetedLane, CurrentHealthValue, InLane, InLaneType, InLaneTypeCount,
                  SameZoneType, CardPosition, IsDying, HasItemEquipped, HasThreeItems, HasTriggerType,
                  NumTimesAbilityUsed, HasSameName, LaneHasOpenCreatureSpot, IsFrozen, IsUnique, IsEquippedWith,
                  MayAttack, Damaged, Weakened, Silenced, AloneInLane, LinkedTo, SubtypeCount, HasTreasureHunt,
                  HasItemSubtypeEquipped, IsEquippedToRole, IsEquipped, HasStandardKeyword, HasAllStandardKeywords,
                  ManyKinChampionMatch, SharesCreatureType, SharesCreatureTypeWithWielder, SharesAttributeType,
                  MatchesCardResource, IsDamageAction, CheckActionLevel, ActionCountThisTurn, ZoneHasRoom,
                  ZoneTypeHasRoom, IsDiscardCopy, PreviousZone, StartedInCurrentOwnersDeck, EnteredDiscardThisTurn,
                  SummonedThisTurn, IsRevealed>();
}

}  // namespace CardSelectors

namespace PlayerSelectors {

using namespace PlayerConditionals;

const ClassList<IPlayerConditionalExpression>& StaticClassList() {
    return ListOf<IPlayerConditionalExpression, PlayerRoleType, AttributeValue, RareAttributeValue, AttributeComparison,
                  HealthComparison, CountOfSubtypeInZonetype, PlayerCurrentTurn, TopCardSubtypeInZone, IsHumanPlayer,
                  IsMulliganDone, CompletedChapterEvent, HasCreatureInBothLanes, IsHandFull, WaxWaneCheck,
                  NumOpenCreatureSpots>();
}

}  // namespace PlayerSelectors

namespace CollectionSelectors {

using namespace CollectionConditionals;

const ClassList<ICollectionConditionalExpression>& StaticClassList() {
    return ListOf<ICollectionConditionalExpression, Subtype, AttributeValue, Rarity, IsUnique, InPlayerZone,
                  InPlayerStartingDeck, RoleType>();
}

}  // namespace CollectionSelectors

namespace LaneSelectors {

using namespace LaneConditionals;

const ClassList<ILaneConditionalExpression>& StaticClassList() {
    return ListOf<ILaneConditionalExpression, CardCountInLane, FullLane, LaneOwner, LaneIndex, RelativeCardCountInLane,
                  LaneTypeCount>();
}

}  // namespace LaneSelectors

namespace LaneCardSelectors {

using namespace LaneCardConditionals;

const ClassList<ILaneCardConditionalExpression>& StaticClassList() {
    return ListOf<ILaneCardConditionalExpression, CardInLane>();
}

}  // namespace LaneCardSelectors
