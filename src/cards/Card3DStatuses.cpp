// Which statuses a card shows, by its attributes and where it is.
#include "cards/Card3D.h"
#include "cards/text/CardKeywords.h"
#include "config/cards/Keywords.h"

namespace {

using Status = CardVisualStatusType;
using Suffix = CardVisualStatusSuffix;
using Has = AttributeType;
using Marker = RareAttributeType;

// Holds when the card has an attribute and none of those that go before it.
template <Has Wanted, Has... Stronger>
bool With(const ClientCard& card) {
    // With no `Stronger` attributes the fold is true, so `With<Has::Immortal>` asks only for a
    // value of 1 or more. A card with both Freeze and IceFreeze at 1 fails the Shackle rule and
    // passes the Shackle_Ice one, so one shackle shows instead of two.
    return card.GetAttributeValue(Wanted) >= 1 && ((card.GetAttributeValue(Stronger) < 1) && ...);
}

// Needs every listed marker at 1 or more, and holds for a silenced card too.
template <Marker... Wanted>
bool Marked(const ClientCard& card) {
    return ((card.GetRareAttributeValue(Wanted) >= 1) && ...);
}

// Like `Marked`, but silencing the card ends the status.
template <Marker... Wanted>
bool Counts(const ClientCard& card) {
    return !card.Silenced && Marked<Wanted...>(card);
}

bool IsBloodMagic(const ClientCard& card) {
    return card.HasCardSubtype(CardSubtype::Blood_Magic);
}

// `HideAuraStatusFx` holds back only the auras that the card grants. Guarding both lanes or having
// attack requirements shows the status regardless.
bool HasAura(const ClientCard& card) {
    return With<Has::GuardsBothLanes>(card) || card.HasAttackRequirements() ||
           (card.GrantsAuras && !card.HideAuraStatusFx);
}

// The marker counts from 0 here, not from 1 as in `Marked`: with the attribute at 1, a marker of 0
// holds and one of -1 does not.
bool ForbidsACost(const ClientCard& card) {
    return !card.Silenced && card.GetRareAttributeValue(Marker::PreventOpponentManaPlayUi) >= 0 &&
           With<Has::PreventOpponentManaPlay>(card);
}

// One row of the tables below. `Holds` is a plain function pointer, so a row can take an instance
// of a template or a lambda without captures, and the tables stay constexpr.
struct Rule {
    Status Shown;
    bool (*Holds)(const ClientCard& card);
};

// The statuses that a card shows on the board besides those of its keywords.
constexpr Rule BoardRules[] = {
    {Status::Silence, [](const ClientCard& card) { return card.Silenced; }},
    {Status::CannotBeAttacked, With<Has::CannotBeAttacked>},
    {Status::Cover, With<Has::Cover, Has::Taunt>},
    {Status::Shackle, With<Has::Freeze, Has::WebFreeze, Has::IceFreeze, Has::PermFreeze, Has::BoneFreeze>},
    {Status::Shackle_Ice, With<Has::IceFreeze, Has::WebFreeze, Has::BoneFreeze>},
    {Status::Shackle_Web, With<Has::WebFreeze, Has::BoneFreeze>},
    {Status::Shackle_Bone, With<Has::BoneFreeze>},
    {Status::Shackle_Arrest, With<Has::PermFreeze>},
    {Status::Immortal, With<Has::Immortal, Has::ImmortalClockworkCore>},
    {Status::ImmortalClockworkCore,
     [](const ClientCard& card) { return With<Has::Immortal>(card) && With<Has::ImmortalClockworkCore>(card); }},
    {Status::ImmuneToLethal, With<Has::ImmuneToLethal>},
    {Status::ImmuneToFreeze, With<Has::ImmuneToFreeze>},
    {Status::ImmuneToSilence, With<Has::ImmuneToSilence>},
    {Status::ImmuneToCover, With<Has::ImmuneToCover>},
    {Status::Immune, [](const ClientCard& card) { return card.HasAnyImmunity(); }},
    {Status::BloodMagic, IsBloodMagic},
    {Status::MarkedExecution, With<Has::MarkedForDeath>},
    {Status::Aura, HasAura},
    {Status::Music, With<Has::ImmuneMusic>},
    {Status::RogueSummonerBuff, Marked<Marker::RogueSummonerBuffActive>},
    // Nothing on the board shows it.
    {Status::Empower, [](const ClientCard&) { return false; }},
    {Status::Crowned, Marked<Marker::Crowned>},
    {Status::WaxWaneOverride, Marked<Marker::WaxWaneOverrideCardTracker>},
    {Status::BlindPriest, With<Has::BlindPriestActive>},
    {Status::UnicornCharge, With<Has::UnicornCharge, Has::UnicornChargeComplete>},
};

// Statuses that would cover the texts of the other layouts.
constexpr Rule BoardLayoutRules[] = {
    {Status::GearGatherer, Counts<Marker::GearGathererGears>},
    {Status::BurrowerEgg, Counts<Marker::BurrowerEggCounter>},
    {Status::BurrowerEggGold, Counts<Marker::BurrowerEggCounter, Marker::BurrowerEggGoldenMarker>},
    {Status::Dromel, Counts<Marker::DromelInitialPickMade>},
    {Status::PreventOpponentManaPlay, ForbidsACost},
    {Status::ForkOfChills, With<Has::ForkOfChillsActive>},
};

// Statuses that play when a number changes, and end by themselves.
constexpr Status ChangeMarks[] = {Status::HealthBuff,  Status::HealthDebuff, Status::PowerBuff,
                                  Status::PowerDebuff, Status::CostBuff,     Status::CostDebuff};

}  // namespace

// Sends only Enter or Exit. A status that should appear without its entry has to go to the face
// directly with Idle, as `ShowInspectionStatuses` does.
void Card3D::SetStatusState(CardVisualStatusType type, bool toggle) {
    CardUI->UpdateStatusState(ClientCard, type, toggle ? Suffix::Enter : Suffix::Exit);
}

// With the pointer on this card any link of its own lights it; with the pointer on another card,
// only a link to that one does. A card linked to 7 thus lights up when 7 is pointed at, and a card
// without links never does.
void Card3D::UpdateLinks(CardNetUid cardUnderPointerId) {
    auto isPointedAt = [&](const ClientLinkData& link) {
        return cardUnderPointerId == NetUid() || cardUnderPointerId.Id == link.LinkedCardNetId;
    };
    // The test for a bound card comes first, since an unbound one has no links to read and just
    // gets the Exit.
    SetStatusState(Status::Link, ClientCard && std::ranges::any_of(ClientCard->Links, isPointedAt));
}

// Picks one set of statuses for the card. The layout is asked before the zone, so a card under
// inspection gets the inspection set wherever it lies; a card neither in hand nor on the board
// shows none.
void Card3D::UpdateStatusVisuals() {
    // Stands before the early return so that the face of an unbound card learns of a change too.
    CardUI->SetProphecyActive(_prophecyActive);
    if (!ClientCard)
        return CardUI->ClearStatusStates();
    GameZoneName zone = ClientCard->GameZoneName;
    bool isOnBoard =
        zone == GameZoneName::SupportBoard || zone == GameZoneName::CreatureBoard || zone == GameZoneName::AvatarBoard;
    if (CardUI->GetLayoutStyle() == CardVisualLayoutType::Inspection)
        ShowInspectionStatuses(isOnBoard);
    else if (IsInHand())
        ShowHandStatuses();
    else if (isOnBoard)
        ShowBoardStatuses();
    else
        CardUI->ClearStatusStates();
}

// Goes through every status, so whatever the card showed before in another layout gets an Exit
// unless it is one of the three chosen here.
void Card3D::ShowInspectionStatuses(bool isOnBoard) {
    // The member `ClientCard` hides the type of the same name, hence the `::`.
    const ::ClientCard& card = *ClientCard;
    bool guards = With<Has::Taunt>(card) && (isOnBoard || IsMatchLogCard);
    // A silenced card that still has an active keyword does not count as blank, and shows no
    // Silence here.
    bool isBlank = card.Silenced && CardKeywords::GetKeywordList(card, GetKeywordListOption::Active).empty();
    for (int i = 0; i < int(Status::CountOf); i++) {
        auto status = Status(i);
        bool shows = (status == Status::Guard && guards) || (status == Status::Silence && isBlank) ||
                     (status == Status::BloodMagic && IsBloodMagic(card));
        CardUI->UpdateStatusState(ClientCard, status, shows ? Suffix::Idle : Suffix::Exit);
    }
}

// Ends everything but Blood Magic, including a Link that `UpdateLinks` has set.
void Card3D::ShowHandStatuses() {
    for (int i = 0; i < int(Status::CountOf); i++) {
        auto status = Status(i);
        // The change marks end by themselves; an Exit from here would cut them short whenever the
        // statuses refresh.
        if (std::ranges::find(ChangeMarks, status) == std::end(ChangeMarks))
            SetStatusState(status, status == Status::BloodMagic && IsBloodMagic(*ClientCard));
    }
}

// Touches only the statuses named by the keywords and the two tables. Others, such as Link and the
// change marks, stay as they are.
void Card3D::ShowBoardStatuses() {
    for (const Keyword& keyword : Keywords) {
        // `CountOf` stands for a keyword without a status of its own.
        if (keyword.Status != Status::CountOf)
            SetStatusState(keyword.Status, ClientCard->GetAttributeValue(keyword.Attr) >= 1);
    }
    // Runs after the keywords, so a rule has the last word on a status that both name.
    for (const Rule& rule : BoardRules)
        SetStatusState(rule.Shown, rule.Holds(*ClientCard));
    // In other layouts these rules are not asked, but their statuses still get an Exit, which
    // clears them after a change of layout.
    const bool hasBoardLayout = CardUI->GetLayoutStyle() == CardVisualLayoutType::Board;
    for (const Rule& rule : BoardLayoutRules)
        SetStatusState(rule.Shown, hasBoardLayout && rule.Holds(*ClientCard));
}
