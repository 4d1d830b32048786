/*
 * Gives tests the state that the rules work on, without a host or connections. The constructor
 * seats two players with zones and a hero each and opens an event in the log. From there a test
 * puts cards down and runs actions, which get at the shared catalog, queues, quests and log
 * through State. The results are read back as text, from the board, from a zone, or from the
 * history since it was last read.
 */
#include "tests/support/rules/TestMatch.h"

#include <stdexcept>

#include "base/ClassWide.h"
#include "base/Json.h"
#include "base/Text.h"
#include "config/GameManager.h"
#include "match/protocol/PlayerService.pb.h"
#include "rules/triggers/ServerEffectUtilities.h"
#include "tests/support/rules/Outline.h"
#include "tests/support/rules/TestEffects.h"

// Cards is built from Generator, which works because the class declares Generator first. The
// configuration also becomes the global one of GameManager, before the players are seated from it.
TestMatch::TestMatch(Ptr<GameConfiguration> configuration, std::string_view myAvatar, std::string_view opponentsAvatar)
    : Configuration(GameManager::Instance().Config = std::move(configuration)), Cards(Generator) {
    Seat(Me, 1, myAvatar);
    Seat(Opponent, 2, opponentsAvatar);
    Me.IsMyTurn = true;
    Log.StartEvent({.Type = CcgRpc::EVENT_PLAY_CARD});
    // Reads away what the setup wrote, so that the first call in a test returns only what the test
    // caused.
    History();
}

TestMatch::~TestMatch() {
    ClassWideBase::ResetAll();
}

void TestMatch::Seat(PlayerState& player, int32_t id, std::string_view avatar) {
    player.NetId = PlayerUniqueId(id);
    player.Name = avatar;
    player.IsHuman = true;
    for (const Ptr<Attribute>& attribute : Configuration->PlayerDefinitions.front()->EntityAttributes)
        player.SetAttribute(attribute->Name, attribute->AsNumber());
    // Set after the attributes of the definition, so 12 holds whatever the configuration says
    // about Mana.
    player.SetAttribute(AttributeType::Mana, 12);
    // The zones have to exist before the avatar is put into one of them.
    Cards.CreatePlayerGameZones(player.NetId, Configuration->Zones, nullptr);
    Put(avatar, player);
}

// Made anew on each call, but it points at the members of this match, so changes made through one
// copy are seen through the next. Changing the copy itself, as Put does with Log, leaves the
// others as they are.
TriggerGameState TestMatch::State() {
    return {.Log = &Log,
            .RandomGenerator = &Generator,
            .CardCatalog = &Cards,
            .Players = _players,
            .TriggerQueues = &Queues,
            .CustomUiCards = &Offers,
            .ActiveQuests = &Quests};
}

// Throws for an unknown name, so that a typing error in a test shows up by name instead of as a
// null card further on.
int32_t TestMatch::IdOf(std::string_view name) const {
    Ptr<Card> card = Configuration->FindCardByName(name);
    if (!card)
        throw std::invalid_argument("The tests have no card " + std::string(name));
    return card->ResourceId.Id;
}

void TestMatch::When(Card& card, EffectTriggerType type, std::function<void()> action) {
    AddTriggeredEffect(card, type, [run = std::move(action)](const ActionArguments&) { run(); });
}

ServerCard& TestMatch::Put(std::string_view name, GameZoneName zone, int32_t lane) {
    return Put(name, Me, zone, lane);
}

ServerCard& TestMatch::Put(std::string_view name, const PlayerState& owner, GameZoneName zone, int32_t lane) {
    int32_t id = IdOf(name);
    if (zone == GameZoneName::None)
        zone = Configuration->FindCardById(id)->FindGameZoneName(GameZoneType::Board);
    // Nothing is written about cards that lay there before the test began.
    TriggerGameState state = State();
    state.Log = nullptr;
    ServerCard* card = Cards.CreateCard(state, {.CardId = id, .Owner = owner.NetId}, zone, lane);
    // Also throws when the card was made but lies elsewhere than asked.
    if (!card || card->CurrentGameZoneName != zone)
        throw std::invalid_argument(std::string(name) + " finds no place in " + ToString(zone));
    return *card;
}

void TestMatch::Enchant(ServerCard& card, std::vector<EnchantmentAttributeModification> modifications) {
    auto enchantment = Make<Enchantment>();
    enchantment->AttributeModifications = std::move(modifications);
    card.AddEnchantment(State(), OneStack(enchantment, card), nullptr);
    // Brings the card's values up to date with the new enchantment before the test reads them.
    card.RecalculateEnchantmentsWithTriggers(State(), nullptr);
}

// Writes the type as the first field: "CardActions.Damage" with "'HealthLoss': {'ConstantValue':
// 3}" gives {"$type": "CardActions.Damage", "HealthLoss": {"ConstantValue": 3}}. Without fields
// the comma is left out, as the JSON would be broken otherwise. Every apostrophe becomes a quote,
// also within values.
template <class Action>
static Ptr<Action> ReadAction(const std::string& name, const std::string& fields) {
    std::string text = "{'$type': '" + name + "'" + (fields.empty() ? "" : ", ") + fields + "}";
    return Json::Read<Ptr<Action>>(Text::Replace(text, "'", "\""));
}

void TestMatch::Run(ServerCard* self, const CardList& targets, const std::string& action, const std::string& fields) {
    Run(Arguments(self, targets), action, fields);
}

void TestMatch::Run(const CardActionArguments& arguments, const std::string& action, const std::string& fields) {
    ReadAction<ICardAction>("CardActions." + action, fields)->Execute(arguments);
}

void TestMatch::RunForPlayers(ServerCard* self, const std::vector<PlayerState*>& targets, const std::string& action,
                              const std::string& fields) {
    PlayerActionArguments arguments;
    // Copies only the part that card and player actions share. The card targets are left empty, so
    // no decision target is set, and the players go into the list of their own below.
    static_cast<ActionArguments&>(arguments) = Arguments(self, {});
    arguments.ValidTargetList = targets;
    ReadAction<IPlayerAction>("PlayerActions." + action, fields)->Execute(arguments);
}

// The card is both the one that has the effect and the one that set it off. Without targets the
// chosen one is null. A test that needs another inciter changes the result and passes it to the
// static Run.
CardActionArguments TestMatch::Arguments(ServerCard* self, const CardList& targets) {
    CardActionArguments arguments;
    arguments.TriggerGameState = State();
    arguments.CardArguments = {.CardCatalog = &Cards,
                               .SelfCard = self,
                               .InciterCard = self,
                               .DecisionTargetCard = targets.empty() ? nullptr : targets.front()};
    arguments.PlayerArguments =
        ServerEffectUtilities::MakePlayerArguments(State(), self, nullptr, State().FindOwner(self));
    arguments.ValidTargetList = targets;
    return arguments;
}

// The returned goal is part of the quest that the list holds, so a test can fill in the rest
// afterwards. It stays valid when another quest is begun, since the quest is an object of its own
// and doesn't move with the list.
QuestGoal& TestMatch::BeginQuest(QuestGoalType type) {
    auto quest = Make<Quest>();
    quest->Goal.Type = type;
    Quests.emplace_back();
    Quests.back().Owner = Me.NetId;
    Quests.back().Quest = quest;
    return quest->Goal;
}

bool TestMatch::Move(ServerCard& card, GameZoneType type, int32_t lane) {
    // The zone is looked for on the side of the card's owner.
    return Cards.MoveCard(State(), card, {card.OwnerNetId, type}, lane);
}

std::string TestMatch::Board(const PlayerState& owner) {
    return DescribeBoard(Cards, owner);
}

std::string DescribeBoard(const ServerCardCatalog& cards, const PlayerState& owner) {
    std::vector<std::string> lanes;
    // Goes by lane number, so an empty lane still gets its "-" and the others keep their place: a
    // lone Wolf in the second lane gives "- | Wolf 3/2". The second number is the current health,
    // so damage shows in it.
    for (int32_t i = 0; i < cards.FindLaneCount(GameZoneName::CreatureBoard, owner.NetId); i++) {
        auto isInLane = [&](const ServerCard& card) { return card.CurrentLaneIndex == i; };
        std::vector<std::string> creatures;
        for (const ServerCard* card : cards.GatherCardsInZone(isInLane, owner.NetId, GameZoneName::CreatureBoard))
            creatures.push_back(card->GetCardName() + " " +
                                std::to_string(card->QueryAttribute(AttributeType::Attack).Value) + "/" +
                                std::to_string(card->CurrentHealth));
        lanes.push_back(creatures.empty() ? "-" : Text::Join(creatures, ", "));
    }
    return Text::Join(lanes, " | ");
}

Ptr<EnchantmentInstance> OneStack(Ptr<const Enchantment> enchantment, const ServerCard& bearer) {
    constexpr int32_t NoSource = 0;
    return Make<EnchantmentInstance>(std::move(enchantment), 1, NoSource, &bearer);
}

std::string TestMatch::Names(const PlayerState& owner, GameZoneName zone) {
    std::vector<std::string> names;
    for (const ServerCard* card : Cards.GatherCardsInZone(owner.NetId, zone))
        names.push_back(card->GetCardName());
    return Text::Join(names, ", ");
}

// The log hands out the whole history each time, and the items read before are cut from its front:
// with 5 read and 8 there, the last 3 are returned. The minimum keeps the cut within the queue if
// it has become shorter. History reads through here too, so what one of them returned, the other
// won't.
CcgRpc::HistoryQueue TestMatch::NewItems() {
    CcgRpc::HistoryQueue history = Log.GetCompleteHistoryQueue(_observer);
    int32_t count = history.queue_size();
    history.mutable_queue()->DeleteSubrange(0, std::min(_itemsRead, count));
    _itemsRead = count;
    return history;
}

std::string TestMatch::History() {
    return Outline(NewItems(), [&](int netUid) {
        const ServerCard* card = Cards.FindServerCard(CardNetUid(netUid));
        // An id that no card has is written as its number.
        return card ? card->GetCardName() : std::to_string(netUid);
    });
}
