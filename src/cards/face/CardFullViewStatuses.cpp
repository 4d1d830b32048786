// The statuses, glows and poses of a card's face.
#include "base/Format.h"
#include "base/Log.h"
#include "cards/effects/FXFactory.h"
#include "cards/face/CardElementScale.h"
#include "cards/face/CardFullView.h"
#include "engine/input/Collider.h"

namespace {

using Status = CardVisualStatusType;
using Glow = CardVisualGlowType;

// SetCardFloatingState and PlayDefaultAnimation use these states by name. FloatIdle is just asked
// about there and not played directly.
const AnimatorNeeds posesNeed("cards/Card", {"Default", "FloatEnter", "FloatIdle", "CardIdleExit"});

// Pairs a status that shows a number with the attribute the number comes from. ReadCounters makes
// an entry in _counters for each pair, and CreateStatusEffects connects that entry with its label.
constexpr std::pair<Status, RareAttributeType> CountersOfStatuses[] = {
    {Status::GearGatherer, RareAttributeType::GearGathererGears},
    {Status::BurrowerEgg, RareAttributeType::BurrowerEggCounter},
    {Status::Dromel, RareAttributeType::DromelPickedValue},
    {Status::ManaRestrictionValue, RareAttributeType::ManaCostRestrictionValue},
    {Status::PreventOpponentManaPlay, RareAttributeType::PreventOpponentManaPlayUi},
};

// These marks belong to a number on the face and are held back while that number cannot be seen.
constexpr std::pair<Status, CardVisualElement> NumbersOfMarks[] = {
    {Status::HealthBuff, CardVisualElement::Defense}, {Status::HealthDebuff, CardVisualElement::Defense},
    {Status::PowerBuff, CardVisualElement::Attack},   {Status::PowerDebuff, CardVisualElement::Attack},
    {Status::CostBuff, CardVisualElement::Cost},      {Status::CostDebuff, CardVisualElement::Cost},
};

// One row of the table below. Where Legendary or Guard is empty, ChooseGlow falls through to the
// next kind and in the end to Basic.
struct GlowChoice {
    CardGlowState State;
    Glow Basic;
    std::optional<Glow> Legendary = {}, Guard = {};
};

constexpr GlowChoice GlowChoices[] = {
    {CardGlowState::Usable, Glow::BasicUsable, Glow::LegendaryUsable, Glow::GuardUsable},
    {CardGlowState::UsableHover, Glow::BasicUsableHover, Glow::LegendaryUsableHover, Glow::GuardUsableHover},
    {CardGlowState::UsableInHand, Glow::UsableInHand, Glow::LegendaryUsableInHand},
    {CardGlowState::UsableDragging, Glow::UsableDragging},
    {CardGlowState::Targetable, Glow::BasicTargetable, Glow::LegendaryTargetable, Glow::GuardTargetable},
    {CardGlowState::TargetableHover, Glow::BasicTargetabletHover, Glow::LegendaryTargetableHover,
     Glow::GuardTargetableHover},
    {CardGlowState::TargetableHoverInvalid, Glow::BasicTargetableHoverInvalid, Glow::LegendaryTargetableHoverInvalid,
     Glow::GuardTargetableHoverInvalid},
    {CardGlowState::MulliganRejectedHover, Glow::MulliganRejectedHover},
    {CardGlowState::MulliganHover, Glow::MulliganHover},
    {CardGlowState::StrongHint, Glow::BasicStrongHint, Glow::LegendaryStrongHint},
};

// The order of the tests is the order of rank: guard, legendary, playing card, basic. A legendary
// card with Taunt on the creature board gets GuardUsable for Usable, but LegendaryStrongHint for
// StrongHint, which has no guard form.
Glow ChooseGlow(const GlowChoice& choice, const ClientCard& card) {
    bool guards = card.GetAttributeValue(AttributeType::Taunt) >= 1 && card.GameZoneName == GameZoneName::CreatureBoard;
    if (guards && choice.Guard)
        return *choice.Guard;
    if (card.GetRarity() == CardRarity::Legendary && choice.Legendary)
        return *choice.Legendary;
    // Reached only if no legendary glow was chosen, so a legendary playing card in the hand keeps
    // LegendaryUsableInHand.
    if (choice.Basic == Glow::UsableInHand && card.BaseCard->HasSubtype(CardSubtype::PlayingCard))
        return Glow::PlayingCardUsable;
    return choice.Basic;
}

std::optional<Glow> FindGlow(CardGlowState state, const Ptr<ClientCard>& card) {
    if (!card) {
        Log::Warning("Client card is null. Cannot update glow state");
        return std::nullopt;
    }
    auto choice = std::ranges::find(GlowChoices, state, &GlowChoice::State);
    // ChooseGlow reads BaseCard without a check, so a card that lacks it gets no glow. A state
    // without a row in the table gets none either.
    return card->BaseCard && choice != std::end(GlowChoices) ? std::optional(ChooseGlow(*choice, *card)) : std::nullopt;
}

}  // namespace

// --- Statuses ---

void CardFullView::UpdateStatusState(const Ptr<ClientCard>& card, CardVisualStatusType type,
                                     CardVisualStatusSuffix suffix) {
    // A status is known once it has a holder in _statusFxInstances. Leaving a status that was
    // never shown would otherwise create its effects just to hide them.
    bool isKnown = _statusFxInstances.contains(type);
    if ((suffix == CardVisualStatusSuffix::Exit && !isKnown) || !IsValid(StatusAnimator) ||
        !CheckStatusStateSpecialElementVisibility(type))
        return;
    // Each status has an animator layer of its own name, so several can play at once. This is
    // checked before the effects are made, and RebindStatusAnimator relies on it when it looks up
    // the layer of each holder.
    int layer = StatusAnimator->FindLayer(ToString(type));
    if (layer < 0)
        return;
    if (!isKnown)
        CreateStatusEffects(card, type);

    std::string state = Format("Status_{0}_{1}", type, suffix);
    // Idle is skipped only if that very state is playing. Enter is skipped if the status is
    // already entering or idle, and Exit if it is neither, so repeated calls do not restart an
    // animation.
    bool isThere = suffix == CardVisualStatusSuffix::Idle
                       ? StatusAnimator->IsIn(state, layer)
                       : IsStatusShown(type) == (suffix == CardVisualStatusSuffix::Enter);
    if (isThere)
        return;
    if (!StatusAnimator->HasState(state, layer))
        return Log::Error(Format("Missing card state {0}", state));
    StatusAnimator->Play(state, layer);
    // Advancing by no time makes the new state count now and not at the next update, so that a
    // second call in the same frame compares with it.
    StatusAnimator->Advance(0);
}

// Entering counts as shown and leaving does not. A status can therefore be entered again while its
// exit is still playing.
bool CardFullView::IsStatusShown(CardVisualStatusType type) const {
    if (!StatusAnimator)
        return false;
    std::string_view state = StatusAnimator->Current(StatusAnimator->FindLayer(ToString(type))).Name;
    return state.ends_with("_Enter") || state.ends_with("_Idle");
}

bool CardFullView::CheckStatusStateSpecialElementVisibility(CardVisualStatusType type) {
    auto mark = std::ranges::find(NumbersOfMarks, type, &std::pair<Status, CardVisualElement>::first);
    if (mark == std::end(NumbersOfMarks))
        return true;
    CardVisualElementData* number = FindCardVisualElement(mark->second);
    return number && number->Text && number->Text->Object().IsActive();
}

// The animator finds a status's looks by the name of their holder, so that several statuses can share one look.
void CardFullView::CreateStatusEffects(const Ptr<ClientCard>& card, CardVisualStatusType type) {
    Ref<SceneObject> holder = SceneObject::Make(ToString(type), &StatusAnimator->Object());
    holder->SetLayer(StatusAnimator->Object().Layer());
    // Inactive before the effects are put under it, so that they do not appear ahead of the
    // status's animation.
    holder->SetActive(false);
    _statusFxInstances[type] = holder;
    // Just a request. RebindStatusAnimator clears it, so several statuses created before it runs
    // need one rebind between them.
    _rebindAnimator = true;
    if (Ref<FXFactory> factory = FXFactory::Instance())
        factory->CreateStatusEffectInstances(_prefabType, type, *holder);
    // Comes after the effects are made, so that the new objects are there when the scales are
    // worked out.
    if (ScaleController)
        ScaleController->UpdateScales(card);

    // ReadCounters may have stored the value before this label existed, so it is written now.
    if (auto counter = _counters.find(type); counter != _counters.end()) {
        counter->second.Text = holder->GetComponentInChildren<Label>(Inactive::Include);
        counter->second.Show();
    }
    if (type != Status::Guard)
        return;
    // The guard's meshes join ShadowCasters, so that SetShadowCastingActive reaches them too.
    for (const Ref<MeshRenderer>& mesh : holder->GetComponentsInChildren<MeshRenderer>(Inactive::Include)) {
        mesh->SetCastsShadows(true);
        ShadowCasters.push_back(mesh);
    }
}

// The animator must find the new objects, and forgets the states of its layers over that.
void CardFullView::RebindStatusAnimator() {
    struct StatusAnimatorRebindData {
        int32_t NameHash;
        int Layer;
        float NormalizedTime;
    };
    // All layers are saved before the rebind, since it resets them together. An animation that was
    // 0.4 of the way through goes on from 0.4 and does not start over.
    std::vector<StatusAnimatorRebindData> saved;
    for (const auto& [type, holder] : _statusFxInstances) {
        int layer = StatusAnimator->FindLayer(ToString(type));
        AnimatorStateInfo state = StatusAnimator->Current(layer);
        saved.push_back({state.Hash, layer, state.NormalisedTime});
    }
    StatusAnimator->Rebind();
    for (const StatusAnimatorRebindData& state : saved)
        StatusAnimator->Play(state.NameHash, state.Layer, state.NormalizedTime);
    _rebindAnimator = false;
}

void CardFullView::ClearStatusStates() {
    if (_statusFxInstances.empty())
        return;
    // The map is emptied along with the objects, so UpdateStatusState takes these statuses as
    // unknown and builds them anew when they are next shown.
    for (const auto& [type, holder] : std::exchange(_statusFxInstances, {}))
        SceneObject::Destroy(holder);
    // Removes the guard's destroyed meshes from the list. This relies on a reference to a
    // destroyed object being equal to null.
    std::erase(ShadowCasters, nullptr);
    // Clears the animator at once: a trigger would also take away what is shown later in this frame.
    StatusAnimator->Rebind();
}

// Can run before or after the effects of a status are made: without a label the value is merely
// stored, and CreateStatusEffects shows it later.
void CardFullView::ReadCounters(const ClientCard& card) {
    for (auto [status, attribute] : CountersOfStatuses) {
        _counters[status].Value = card.GetRareAttributeValue(attribute);
        _counters[status].Show();
    }
}

void CardFullView::Counter::Show() const {
    if (Text)
        Text->SetText(std::to_string(Value));
}

void CardFullView::SetProphecyActive(bool active) {
    if (!ProphecyVisuals || ProphecyVisuals->IsActiveSelf() == active)
        return;
    // The old visuals are cleared in both directions, so that switching on starts from an empty
    // holder and does not add to what was there.
    for (const Ref<SceneObject>& child : ProphecyVisuals->Children())
        SceneObject::Destroy(child);
    if (Ref<FXFactory> factory = FXFactory::Instance(); factory && active)
        factory->CreateProphecyVisuals(*ProphecyVisuals);
    ProphecyVisuals->SetActive(active);
}

// --- Glows ---

void CardFullView::UpdateGlowState(CardGlowState state, const Ptr<ClientCard>& card) {
    // An empty result equals none of the glows, so the loop below turns them all off. That is how
    // a missing card or a state without a glow ends up dark.
    const std::optional<Glow> glow = FindGlow(state, card);
    // A glow that is on already must go on moving: some callers ask in each frame.
    for (size_t i = 0; i < _cardGlows.size(); i++)
        ToggleGlowType(Glow(i), Glow(i) == glow);
}

// The glow type is the index into _cardGlows. A glow is made when it is first switched on and
// reused afterwards; switching off one that was not made creates nothing.
void CardFullView::ToggleGlowType(CardVisualGlowType type, bool isOn) {
    if (size_t(type) >= _cardGlows.size())
        return;
    Ref<SceneObject>& glow = _cardGlows[size_t(type)];
    if (!glow && isOn && _cardGlowRoot && FXFactory::Instance()) {
        auto made = FXFactory::Instance()->GetCardGlow(_prefabType, type, *_cardGlowRoot);
        // The factory may return an empty list. The entry then stays empty, and the next attempt
        // to switch it on asks again.
        glow = made.empty() ? nullptr : made.front();
    }
    if (glow)
        glow->SetActive(isOn);
}

bool CardFullView::IsGlowOn(CardVisualGlowType type) const {
    return size_t(type) < _cardGlows.size() && _cardGlows[size_t(type)] && _cardGlows[size_t(type)]->IsActiveSelf();
}

// Switches the glows off but keeps them for reuse, while DestroyCardGlows removes the objects
// themselves.
void CardFullView::ClearGlowStates() {
    for (size_t i = 0; i < _cardGlows.size(); i++)
        ToggleGlowType(Glow(i), false);
}

void CardFullView::DestroyCardGlows() {
    if (!_cardGlowRoot)
        return;
    for (const Ref<SceneObject>& glow : _cardGlowRoot->Children())
        SceneObject::Destroy(glow);
}

// --- Poses ---

void CardFullView::SetCardFloatingState(bool isFloating) {
    // The box is moved even if there is no valid animator, so that the area that can be hit
    // follows the pose.
    if (auto box = GetComponent<BoxCollider>())
        box->SetCentre({0, isFloating ? 2.f : 0.f, 0});
    if (!IsValid(Animator))
        return;
    // Both float states count as floating, so asking again in each frame does not restart the
    // entry. A card that is playing CardIdleExit counts as down and can be raised again at once.
    bool floats = Animator->IsIn("FloatEnter") || Animator->IsIn("FloatIdle");
    if (floats != isFloating)
        Animator->Play(isFloating ? "FloatEnter" : "CardIdleExit");
}

// Plays the state without asking which one is on, and moves the box back to the middle in case the
// card was floating.
void CardFullView::PlayDefaultAnimation() {
    if (auto box = GetComponent<BoxCollider>())
        box->SetCentre(Vector3::Zero);
    if (IsValid(Animator))
        Animator->Play("Default");
}

void CardFullView::SetShadowCastingActive(bool casts) {
    for (const Ref<MeshRenderer>& mesh : ShadowCasters)
        mesh->SetCastsShadows(casts);
}
