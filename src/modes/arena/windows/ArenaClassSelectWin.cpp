/*
 * Offers the classes for a new arena run and asks the player to confirm the one pressed. Show
 * fills an entry for each class that fits, a press starts Confirm, which loads a sheet, and Ask
 * puts that sheet into the popup whose confirm button raises OnClassSelected. The flag
 * _isConfirmingClassSelection spans this path and blocks further presses until the popup hides,
 * the sheet proves missing or the window is disabled. The sheet's controller and the class label
 * in the world share the lookups at the top, while ArenaHero stands alone.
 */
#include "modes/arena/windows/ArenaClassSelectWin.h"

#include <algorithm>

#include "assets/LoadingUtilities.h"
#include "assets/UIResourceManager.h"
#include "audio/ArenaVOManager.h"
#include "audio/AudioPlaybackManager.h"
#include "base/Format.h"
#include "base/Log.h"
#include "collection/decks/DeckLooks.h"
#include "collection/decks/DeckTile.h"
#include "config/GameManager.h"
#include "engine/Bound.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "menu/hints/MenuHints.h"
#include "modes/arena/ArenaDeck.h"
#include "ui/PlatformUtils.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/controls/TooltipTrigger.h"
#include "ui/controls/UiSelectableUtils.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"
#include "ui/windows/UIPopupWindow.h"
#include "ui/windows/WinManager.h"

namespace {

constexpr const char* SheetName = "ArenaClassSelectModal";

// An unknown class is named by its id.
std::string GetNameKey(int32_t classTypeHash) {
    if (Ptr<ArenaClass> arenaClass = ArenaDeck::FindClass(classTypeHash))
        return arenaClass->Name.RawKey;
    Log::Warning(Format("ArenaClassButon failed to find QUVRA.ArenaClass with given hash: {0}", classTypeHash));
    return std::to_string(classTypeHash);
}

std::string GetAttributeDescLocKey(CardSubtype attribute) {
    // Relies on the attributes from Strength to Endurance being consecutive values. Anything
    // outside them, such as Neutral, yields a key that names it as unsupported.
    const bool isAttribute = attribute >= CardSubtype::Strength && attribute <= CardSubtype::Endurance;
    return Format(isAttribute ? "arena.classchoice.traits.{0}" : "Unsupported:{0}", attribute);
}

void ShowArt(DeckArtImage& image, int32_t classTypeHash) {
    // Without art, or with an empty path, the image keeps what it showed before.
    if (Ptr<DeckArtData> art = UIDeckUtils::FindArtOfClass(classTypeHash); art && !art->LargeImagePath.empty())
        image.Show(LoadingUtilities::GetFigurePath(art->LargeImagePath));
}

void ShowAttribute(Image& icon, CardSubtype attribute) {
    icon.SetSprite(
        UIResourceManager::Instance()->GetAttributeIcon(attribute, UIResourceManager::AttributeIconSize::Large));
}

bool HasThreeColours(int32_t classTypeHash) {
    Ptr<ArenaClass> arenaClass = ArenaDeck::FindClass(classTypeHash);
    // An unknown class counts as having fewer colours, so Show does not pick it for the middle.
    return arenaClass && arenaClass->Colors.size() >= 3;
}

}  // namespace

DESCRIBE(ArenaClassSelectWin::ClassEntry, button, avatarImage, classNameText, attribIcons, stripes);
DESCRIBE(ArenaClassSelectWin, _classEntries, _attributeColours);

void ArenaClassSelectWin::Created() {
    std::vector<Ref<Selectable>> row;
    for (size_t i = 0; i < _classEntries.size(); i++) {
        // The index is captured, not the class, because Show refills the entries later. The hash
        // is read only when the button is pressed.
        _classEntries[i].button->OnClick.Add(this, [this, i] {
            if (!_isConfirmingClassSelection)
                Confirm(_classEntries[i].classTypeHash);
        });
        row.push_back(_classEntries[i].button);
    }
    UiSelectableUtils::NavigateInRow(row);
}

void ArenaClassSelectWin::Show(std::vector<int32_t>& availableClasses) {
    AnimationUtils::PlayStandardInAnimation(Object());
    // Classes beyond the number of entries are left out. The span looks into the caller's vector,
    // so the swap below reorders that list: of three classes, one with three colours at index 0
    // trades places with index 1. An empty list finds nothing and swaps nothing.
    const std::span shown = std::span(availableClasses).first(std::min(availableClasses.size(), _classEntries.size()));
    // The class with most colours stands in the middle.
    if (auto found = std::ranges::find_if(shown, HasThreeColours); found != shown.end())
        std::swap(*found, shown[shown.size() / 2]);
    for (size_t i = 0; i < _classEntries.size(); i++) {
        // A class that is not on offer would be refused.
        _classEntries[i].button->Object().SetActive(i < shown.size());
        if (i < shown.size())
            Fill(_classEntries[i], shown[i]);
    }
}

void ArenaClassSelectWin::Hide() {
    // A window that is already off must not play its way out.
    if (Object().IsActiveSelf())
        AnimationUtils::PlayStandardOutAnimation(Object());
}

void ArenaClassSelectWin::Fill(ClassEntry& entry, int32_t classTypeHash) const {
    // The hash is stored before the lookup, so even an unknown class gets a name and a press
    // reports the right id. Only its picture, icons and stripes are then left alone.
    entry.classTypeHash = classTypeHash;
    entry.classNameText->SetKey(GetNameKey(classTypeHash));
    Ptr<ArenaClass> arenaClass = ArenaDeck::FindClass(classTypeHash);
    if (!arenaClass)
        return;
    ShowArt(*entry.avatarImage, classTypeHash);
    for (size_t i = 0; i < entry.attribIcons.size(); i++) {
        entry.attribIcons[i]->Object().SetActive(i < arenaClass->Colors.size());
        if (i < arenaClass->Colors.size())
            ShowAttribute(*entry.attribIcons[i], arenaClass->Colors[i]);
    }
    ColourBanner(entry, arenaClass->Colors);
}

void ArenaClassSelectWin::ColourBanner(ClassEntry& entry, std::span<const CardSubtype> attributes) const {
    for (size_t i = 0; i < entry.stripes.size(); i++) {
        Image& stripe = *entry.stripes[i];
        stripe.Object().SetActive(i < attributes.size());
        if (i >= attributes.size())
            continue;
        // Only the attributes up to Endurance have a colour.
        const auto colour = static_cast<size_t>(attributes[i]) - static_cast<size_t>(CardSubtype::Strength);
        // An attribute below Strength wraps to a huge unsigned index and turns out white, like one
        // beyond the palette.
        stripe.SetColour(colour < _attributeColours.size() ? _attributeColours[colour] : Colour::White);
        // Each stripe reaches from the left to the end of its own share, and the earlier ones
        // cover it. With three attributes the amounts are 1/3, 2/3 and 1, so the second and third
        // stripes each show only their last third.
        stripe.SetFillAmount(static_cast<float>(i + 1) / static_cast<float>(attributes.size()));
    }
}

void ArenaClassSelectWin::Confirm(int32_t classTypeHash) {
    // Set before the sheet is requested, so that a second press during the load does not ask for
    // another one.
    _isConfirmingClassSelection = true;
    AudioPlaybackManager::PlayFxSfxAudio("draft_crowdgasp_legendarypick_Grp", 0);
    // When the window is no longer active, the sheet is only removed. The flag needs no reset
    // there, because Disabled clears it.
    auto ask = [this, classTypeHash](SceneObject& sheet) {
        // A match may have begun while the sheet was loaded.
        if (IsActiveAndEnabled())
            Ask(sheet, classTypeHash);
        else
            WinManager::Instance()->DestroyWindow(SheetName);
    };
    auto shown = WinManager::Instance()->ShowWindow(SheetName, Bound(this, ask));
    // Without a sheet no popup opens whose hide callback could clear the flag. If it stayed set,
    // the buttons would ignore presses until the window is disabled.
    WinManager::Instance()->WhenMissing(shown, Bound(this, [this] { _isConfirmingClassSelection = false; }));
}

void ArenaClassSelectWin::Ask(SceneObject& sheet, int32_t classTypeHash) {
    WinManager& windows = *WinManager::Instance();
    const bool hasGamepad = PlatformUtils::IsGamepadAllowed();
    Ref<UIPopupWindow> popup = windows.Popup();
    popup->SetTitleText(Localized("arena.classchoice.confirmation.header"));
    popup->SetCancelButtonText(Localized(hasGamepad ? "arena.dialog.cancel.gamepad" : "arena.dialog.cancel"));
    popup->SetConfirmButtonText(
        Localized(hasGamepad ? "adventure.choice.button.select.gamepad" : "adventure.choice.button.select"));
    // Confirming only raises the event. This window stays open behind the popup until its owner
    // calls Hide.
    popup->SetConfirmCallback(Bound(this, [this, classTypeHash] {
        AudioPlaybackManager::PlayFxSfxAudio("crowd_cheer", 0);
        OnClassSelected(classTypeHash);
    }));
    popup->SetHideCallback(Bound(this, [this] { _isConfirmingClassSelection = false; }));
    popup->Show({.Object = &sheet, .ShowConfirmBtn = true, .ShowCancelBtn = true, .AwaitsStillHands = true});
    windows.SetWindowAsLastSibling(popup->Object());
    // The sheet must carry this controller, as the pointer is used without a test.
    sheet.GetComponent<ArenaClassSelectModalController>()->UpdateUI(classTypeHash);
    if (!MenuHints::HasAnyVisibleDoinkers())
        ArenaVOManager::OnArenaClassInspected(classTypeHash);
}

// --- The question ---

DESCRIBE(ArenaClassSelectModalController::AttributeSummary, Container, Icon, SummaryText);
DESCRIBE(ArenaClassSelectModalController, _mainClassNameText, _mainClassImage, _mainClassTooltipTrigger, _mainAttribs,
         _attribSummaries);

void ArenaClassSelectModalController::UpdateUI(int32_t arenaClassTypeHash) {
    Ptr<ArenaClass> arenaClass = ArenaDeck::FindClass(arenaClassTypeHash);
    // For an unknown class the message takes the place of the name, and the rest of the sheet
    // stays as it was.
    if (!arenaClass)
        return _mainClassNameText->SetKey(Format("No ArenaClass data found for hash:{0}", arenaClassTypeHash));
    ShowArt(*_mainClassImage, arenaClassTypeHash);
    _mainClassNameText->SetKey(arenaClass->Name.RawKey);
    _mainClassTooltipTrigger->SetLocKeys({arenaClass->Description.RawKey});
    const std::vector<CardSubtype>& colours = arenaClass->Colors;
    // Both lists show the same colours, entry by entry, and spare entries are hidden. With two
    // colours and three entries, the third container is switched off. The second list is not a
    // continuation of the first.
    for (const std::vector<AttributeSummary>* summaries : {&_mainAttribs, &_attribSummaries}) {
        for (size_t i = 0; i < summaries->size(); i++) {
            const AttributeSummary& summary = (*summaries)[i];
            summary.Container->SetActive(i < colours.size());
            if (i >= colours.size())
                continue;
            ShowAttribute(*summary.Icon, colours[i]);
            if (summary.SummaryText)
                summary.SummaryText->SetKey(GetAttributeDescLocKey(colours[i]));
        }
    }
}

DESCRIBE(ArenaHero, _figure);

void ArenaHero::OnPointerEnter(PointerEvent&) {
    constexpr float Height = 26, Seconds = 0.25f;
    // Up and down again, highest half-way.
    Tween::Value(*this, 1,
                 [this](float share) {
                     // The product 4 * share * (1 - share) is 0 at both ends and 1 in the middle:
                     // the figure stands at 19.5 for a share of 0.25 and at 26 for 0.5. The
                     // position is set, not added to, so the figure has to rest at 0, 0.
                     Rectangle::Of(_figure->Transform()).SetAnchoredPosition({0, Height * 4 * share * (1 - share)});
                 },
                 {.Seconds = Seconds});
}

DESCRIBE(ArenaClassButton, _mainClassNameText);

void ArenaClassButton::UpdateUI(int32_t arenaClassTypeHash) {
    // This label takes finished text, so the key is localised here. The entries and the sheet hand
    // the key itself to SetKey.
    _mainClassNameText->SetText(Localized(GetNameKey(arenaClassTypeHash)));
}
