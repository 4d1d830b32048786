/*
 * Swaps the pictures of registered icons and texts when the player changes device. Update turns
 * the hardware and the gamepad flag into a wanted look and acts only when that look changes: it
 * restores the usual pictures, reuses the set in hand, or loads another one. A loaded set comes
 * back through OnSpriteSetLoaded and is then handed to the items. Items that register later are
 * brought to the current look at once, as far as the set in hand allows.
 */
#include "ui/input/InputHardwareManager.h"

#include <algorithm>

#include "base/ClassWide.h"
#include "base/Log.h"
#include "ui/input/GamepadIconCatalog.h"
#include "ui/input/GamepadInputManager.h"

namespace {

using enum GamepadSpriteSetData::IconType;

GamepadSpriteSetData::IconType LookOf(GamepadInput::HardwareType hardware) {
    switch (hardware) {
        case GamepadInput::HardwareType::Xbox:
            return Xbox;
        case GamepadInput::HardwareType::PS4:
            return PS4;
        case GamepadInput::HardwareType::Switch:
            return Switch;
    }
    // Other hardware ends up as Default, which Update treats like playing without a gamepad.
    return Default;
}

// Goes through a copy: a new look may switch objects on and off, and with them items come and go.
template <class Item, class Show>
void ForEach(std::vector<Ref<Item>> items, Show show) {
    for (const Ref<Item>& item : items) {
        // An entry may have been destroyed since it registered, even by an earlier call of this
        // loop.
        if (item)
            show(*item);
    }
}

template <class Item>
bool Add(std::vector<Ref<Item>>& items, const Ref<Item>& item, const char* name) {
    if (std::ranges::find(items, item) != items.end()) {
        Log::Warning(std::string(name) + " item registered multiple times.");
        return false;
    }
    items.push_back(item);
    return true;
}

template <class Item>
void Remove(std::vector<Ref<Item>>& items, const Ref<Item>& item, const char* name) {
    // An item that is being destroyed reads as none already.
    size_t removed = std::erase_if(items, [&](const Ref<Item>& one) { return !one || one == item; });
    // Dead entries are cleared out along the way and count as removed, so the warning comes only
    // for a living item when nothing at all was erased.
    if (removed == 0 && item)
        Log::Warning(std::string(name) + " item unregistered without being registered.");
}

}  // namespace

InputHardwareManager& InputHardwareManager::Instance() {
    static ClassWide<InputHardwareManager> instance;
    return *instance;
}

// --- Who shows it ---

void InputHardwareManager::Register(const Ref<IGamepadActionUi>& item) {
    if (!Add(_iconItems, item, "IGamepadActionUi"))
        return;
    // While the set for a new look is still loading, the item is already in the list and gets its
    // glyph when the set arrives.
    if (_iconType == Default)
        item->RestoreDefaultSprite();
    else
        ShowGlyph(*item);
}

void InputHardwareManager::Unregister(const Ref<IGamepadActionUi>& item) {
    Remove(_iconItems, item, "IGamepadActionUi");
}

void InputHardwareManager::Register(const Ref<IGamepadActionText>& item) {
    if (!Add(_textItems, item, "IGamepadActionText"))
        return;
    if (_iconType == Default)
        item->RestoreDefault();
    else if (_spriteSet && _spriteSet->ScrivenSpriteAsset)
        item->SetSpriteAsset(_spriteSet->ScrivenSpriteAsset);
}

void InputHardwareManager::Unregister(const Ref<IGamepadActionText>& item) {
    Remove(_textItems, item, "IGamepadActionText");
}

// --- What they show ---

void InputHardwareManager::Update(GamepadInput::HardwareType hardwareType, bool useGamepad) {
    IconType look = useGamepad ? LookOf(hardwareType) : Default;
    // The new look is stored before the comparison, so later frames with the same look stop here
    // and don't ask for the same set again while it loads.
    if (std::exchange(_iconType, look) == look)
        return;
    if (look == Default) {
        ForEach(_iconItems, [](IGamepadActionUi& item) { item.RestoreDefaultSprite(); });
        ForEach(_textItems, [](IGamepadActionText& item) { item.RestoreDefault(); });
    } else if (_spriteSet && _spriteSet->Type == look) {
        SetAllIconSprites();
    } else {
        GamepadIconCatalog::LoadSpriteSet(
            look, [](const Ref<GamepadSpriteSetData>& set) { Instance().OnSpriteSetLoaded(set); });
    }
}

void InputHardwareManager::OnSpriteSetLoaded(const Ref<GamepadSpriteSetData>& set) {
    // The player has taken another device meanwhile.
    if (set->Type != _iconType)
        return;
    _spriteSet = set;
    if (_iconType != Default)
        SetAllIconSprites();
}

void InputHardwareManager::SetAllIconSprites() {
    ForEach(_iconItems, [this](IGamepadActionUi& item) { ShowGlyph(item); });
    // A set without text sprites leaves the texts as they are.
    if (Asset<ScrivenSpriteAsset> sprites = _spriteSet->ScrivenSpriteAsset)
        ForEach(_textItems, [&](IGamepadActionText& item) { item.SetSpriteAsset(sprites); });
}

void InputHardwareManager::ShowGlyph(IGamepadActionUi& item) const {
    auto button = static_cast<size_t>(GamepadInputManager::GetButtonTypeMappedToAction(item.GetActionType()));
    // The button serves as an index into the icons; one beyond the end, or without an icon, leaves
    // the item's present sprite in place.
    if (_spriteSet && button < _spriteSet->ButtonIcons.size() && _spriteSet->ButtonIcons[button])
        item.SetSprite(_spriteSet->ButtonIcons[button]);
}
