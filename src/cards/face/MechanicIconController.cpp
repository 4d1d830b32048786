/*
 * Keeps a row of icons in step with the mechanics of a card. SetData only queues the card;
 * EachFrame applies it once no icon is flashing and the shared art has arrived, and then slides
 * the icons towards their places. Applying means planning the wanted icons, reusing those already
 * in the row, taking others from the cache or the template, and sending the rest to the cache. The
 * row can therefore lag behind the newest data by some frames.
 */
#include "cards/face/MechanicIconController.h"

#include "base/Lists.h"
#include "base/Log.h"
#include "cards/face/MechanicIconVisual.h"
#include "cards/face/SharedCardArt.h"
#include "config/cards/Keywords.h"
#include "engine/GameTime.h"
#include "engine/SceneObject.h"
#include "ui/PlatformUtils.h"

DESCRIBE(MechanicIconController, _elementWidth, _elementMobileWidth, _containingWidth, _containingMobileWidth,
         _layoutSpeed);

namespace {

using Mechanic = UIGameMechanicTypes;

const CardMechanicKeywordStyle* StyleOf(Mechanic mechanic, bool getMoreIcon = false) {
    return SharedCardArt::Instance().Graphics().FindMechanicKeywordStyle(mechanic, getMoreIcon);
}

// The order of this list becomes the order of the row. A mechanic found twice keeps its first
// place, so enchantments come before keywords, and keywords before what the card itself names.
std::vector<Mechanic> MechanicsOf(const ClientCard& card) {
    std::vector<Mechanic> mechanics;
    auto add = [&](Mechanic mechanic, bool hasIt) {
        if (hasIt && !Lists::Contains(mechanics, mechanic))
            mechanics.push_back(mechanic);
    };
    for (const ClientEnchantment& enchantment : card.Enchantments) {
        for (const UIGameMechanicEntry& entry : enchantment.MechanicEntries)
            add(entry.MechanicType, entry.DisplayIcon);
    }
    auto has = [&](const Keyword& keyword) { return card.GetAttributeValue(keyword.Attr) > 0; };
    for (const Keyword& keyword : Keywords) {
        // These two stand where the card names them.
        const bool comesLater = keyword.Icon == Mechanic::Guard || keyword.Icon == Mechanic::Lethal;
        // Guard and Lethal are passed over here, so they take their place from the card's own
        // entries, or else from the last pass over the standard keywords.
        add(keyword.Icon, !comesLater && keyword.Icon != Mechanic::Invalid && has(keyword));
    }
    if (card.BaseCard && !card.Silenced) {
        for (const UIGameMechanicEntry& entry : card.BaseCard->MechanicsEntries)
            add(entry.MechanicType, entry.DisplayIcon);
    }
    // A ward breaks, and keywords are given and stolen, whatever the card names.
    for (const Keyword& keyword : Keywords) {
        if (keyword.Kind != KeywordKind::Standard)
            continue;
        // For standard keywords the attribute has the last word. A card that names one but has its
        // attribute at 0 loses the icon; a card that was given one it does not name gets it at the
        // end, unless an earlier step has added it.
        if (has(keyword))
            add(keyword.Icon, true);
        else
            std::erase(mechanics, keyword.Icon);
    }
    // Gamblers and veterans have spent their mechanic once it has happened.
    if (card.GetRareAttributeValue(RareAttributeType::TavernGamblerMarker) > 0)
        std::erase(mechanics, Mechanic::Generic);
    if (card.GetRareAttributeValue(RareAttributeType::VeteranTracker) > 0)
        std::erase(mechanics, Mechanic::Veteran);
    return mechanics;
}

}  // namespace

void MechanicIconController::SetData(Ptr<ClientCard> card) {
    if (!card)
        return Log::Warning("Will not show mechanic icons. Client card is null");
    // A card that is still waiting is replaced, so only the newest one reaches the row.
    _queuedClientCard = std::move(card);
}

void MechanicIconController::Clear() {
    KeepOnly(0);
    // Without this, a waiting card would fill the row again on a later frame.
    _queuedClientCard = nullptr;
}

void MechanicIconController::SetExpertiseActive(bool active) {
    // Remembered even when the icon is not in the row, because SetCardData reads it when it adds
    // one.
    _expertiseActive = active;
    if (auto icon = FindIcon({Mechanic::Expertise}))
        icon->SetPersistentFxEnabled(StyleOf(Mechanic::Expertise), active);
}

void MechanicIconController::TriggerMechanicFx(UIGameMechanicTypes type) {
    Ref<MechanicIconVisual> icon = FindIcon({type});
    // An icon for the exact type is preferred. Among these four, the one that stands first in the
    // row is taken, not the first in this list.
    if (!icon && type == Mechanic::Generic)
        icon = FindIcon({Mechanic::Veteran, Mechanic::Expertise, Mechanic::Mobilize, Mechanic::Empower});
    // A mechanic without an icon of its own flashes on the sign that there are more, if that is in
    // the row.
    if (!icon)
        icon = FindIcon({Mechanic::Additional});
    if (icon)
        icon->TriggerMechanicIcon();
}

void MechanicIconController::TriggerPowerOfFive() {
    if (auto icon = Lists::Find(_activeIcons, CardMechanicTypeShape::Diamond, &MechanicIconVisual::Type))
        icon->TriggerPowerOfFiveFx();
}

bool MechanicIconController::IsFxPlaying() const {
    return std::ranges::any_of(_activeIcons, &MechanicIconVisual::IsPlayingFx);
}

std::vector<UIGameMechanicTypes> MechanicIconController::ShownMechanics() const {
    std::vector<Mechanic> shown;
    for (const auto& icon : _activeIcons)
        shown.push_back(icon->MechanicType);
    return shown;
}

void MechanicIconController::EachFrame() {
    if (_queuedClientCard && !IsFxPlaying() && !SharedCardArt::Instance().IsLoading())
        SetCardData(*std::exchange(_queuedClientCard, nullptr));
    // The flag is taken down here and raised again below while an icon is more than 0.01 from its
    // place, so a settled row costs nothing.
    if (!std::exchange(_isSliding, false))
        return;
    for (size_t i = 0; i < _activeIcons.size(); i++) {
        ::Transform& icon = _activeIcons[i]->Transform();
        if (Distance(icon.LocalPosition(), PlaceOf(i)) <= 0.01f)
            continue;
        // Moves by a share of the way that is left: at speed 5 and a frame of 0.02 seconds that is
        // a tenth, so icons slow down as they arrive.
        icon.SetLocalPosition(Lerp(icon.LocalPosition(), PlaceOf(i), GameTime::Delta() * _layoutSpeed));
        _isSliding = true;
    }
}

void MechanicIconController::SetCardData(const ClientCard& card) {
    _isSliding = true;
    size_t placed = 0;
    // Icons before `placed` are settled in planned order. With A, B, C in the row and C, A
    // planned, C is rotated to the front, which gives C, A, B; A is then found at index 1, and
    // KeepOnly(2) sends B to the cache.
    for (auto [mechanic, style] : PlanIcons(card)) {
        // Worked out anew for each entry, since an insert can move the vector's storage.
        auto place = _activeIcons.begin() + placed;
        auto kept = std::ranges::find(place, _activeIcons.end(), mechanic, &MechanicIconVisual::MechanicType);
        if (kept != _activeIcons.end()) {
            std::rotate(place, kept, kept + 1);
        } else if (Ref<MechanicIconVisual> icon = TakeIcon()) {
            _activeIcons.insert(place, icon);
            icon->SetPersistentFxEnabled(style, mechanic == Mechanic::Expertise && _expertiseActive);
            icon->Show(style->Shape, SharedCardArt::Instance().MechanicTextures[mechanic], mechanic);
        } else if (!SharedCardArt::Instance().MechanicVisualPrefab) {
            // No new icon can be made without the template, but later entries may still find
            // theirs in the row.
            continue;
        } else {
            // The template makes no icons.
            return;
        }
        placed++;
    }
    KeepOnly(placed);
}

std::vector<MechanicIconController::IconData> MechanicIconController::PlanIcons(const ClientCard& card) const {
    std::vector<IconData> icons;
    for (Mechanic mechanic : MechanicsOf(card)) {
        if (const CardMechanicKeywordStyle* style = StyleOf(mechanic)) {
            // Each icon of this priority goes before all found so far, so several of them end up
            // in reverse: A, then B and C with Priority_0, gives C, B, A.
            bool goesFirst = style->LayoutPriority == UIGameMechanicLayoutPriority::Priority_0;
            icons.insert(goesFirst ? icons.begin() : icons.end(), {mechanic, style});
        }
    }
    float room = PlatformUtils::IsMobileLayout() ? _containingMobileWidth : _containingWidth;
    // The last place is kept for the sign that there are more.
    auto ownPlaces = size_t(std::max(int(room / ElementWidth()) - 1, 0));
    // With a room of 4 and a width of 1 there are 3 own places. Three icons fit as they are; of
    // five, the first three stay and the sign for more becomes the fourth. The lower limit of 0
    // keeps a room narrower than one icon from turning into a huge unsigned count.
    if (icons.size() <= ownPlaces)
        return icons;
    icons.resize(ownPlaces);
    if (const CardMechanicKeywordStyle* more = StyleOf(Mechanic::Additional, true))
        icons.push_back({Mechanic::Additional, more});
    return icons;
}

// Cached icons go first and are not initialized again. Returns none when the template is absent or
// lacks the component, and the caller must tell these two cases apart.
Ref<MechanicIconVisual> MechanicIconController::TakeIcon() {
    if (!_cachedIcons.empty()) {
        Ref<MechanicIconVisual> icon = _cachedIcons.back();
        _cachedIcons.pop_back();
        return icon;
    }
    const Asset<ObjectTemplate>& prefab = SharedCardArt::Instance().MechanicVisualPrefab;
    if (!prefab) {
        Log::Warning("Mechanic icon can't instantiate a new visual because _mechanicVisualPrefab hasn't loaded yet");
        return nullptr;
    }
    Ref<SceneObject> object = SceneObject::Copy(prefab, &Object());
    Ref<MechanicIconVisual> icon = object->GetComponent<MechanicIconVisual>();
    if (!icon) {
        Log::Error("Mechanic icon visual prefab missing component");
        SceneObject::Destroy(object);
        return nullptr;
    }
    object->SetLayerOfTree(Object().Layer());
    icon->Initialize();
    return icon;
}

// Cuts from the end, so the icons to keep must already stand at the front. The others are cleared
// and cached for TakeIcon, not destroyed.
void MechanicIconController::KeepOnly(size_t count) {
    for (; _activeIcons.size() > count; _activeIcons.pop_back()) {
        _activeIcons.back()->Clear();
        _cachedIcons.push_back(_activeIcons.back());
    }
}

Ref<MechanicIconVisual> MechanicIconController::FindIcon(std::initializer_list<UIGameMechanicTypes> types) const {
    auto found = std::ranges::find_first_of(_activeIcons, types, {}, &MechanicIconVisual::MechanicType);
    return found == _activeIcons.end() ? nullptr : *found;
}

float MechanicIconController::ElementWidth() const {
    return PlatformUtils::IsMobileLayout() ? _elementMobileWidth : _elementWidth;
}

// The first icon stands at the largest x.
Vector3 MechanicIconController::PlaceOf(size_t index) const {
    // Four icons of width 1 stand at 1.5, 0.5, -0.5 and -1.5 from the middle. The row must not be
    // empty, or the unsigned size less one would wrap round.
    float fromMiddle = float(_activeIcons.size() - 1) / 2 - float(index);
    return {Transform().LocalPosition().x + ElementWidth() * fromMiddle, 0, 0};
}
