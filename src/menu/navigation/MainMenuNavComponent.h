/*
 * Declares a navigation entry whose id, texts and icon are fields of the component and whose sub
 * list comes from its child objects. Created takes the first list, from the active children alone;
 * whoever needs a newer one calls RefreshSubNavList and then GetSubNavigationList.
 */
#pragma once

#include <string>
#include <vector>

#include "engine/Component.h"
#include "engine/draw/Sprite.h"
#include "menu/navigation/MainMenuNavData.h"

// An entry of the navigation, as the scene holds it. Its children are the entries below it.
class MainMenuNavComponent : public Component, public MainMenuNavigable {
    DESCRIBED(MainMenuNavComponent, Component)

public:
    MainMenuNavData::Id GetId() const override { return _id; }
    const std::string& GetTitleLocKey() const override { return _tileLocKey; }
    const std::string& GetHelpTextLocKey() const override { return _helpTextLocKey; }
    const Asset<Sprite>& GetIcon() const override { return _iconSprite; }
    std::vector<std::string> GetSubModeLocKeys() const override;
    void SetSubMode(MainMenuNavData::Id navId) override;
    // None until the first refresh. Whoever keeps the result does not see later refreshes and has
    // to ask again.
    Ptr<MainMenuNavData::NavigableList> GetSubNavigationList() const override { return _navigableList; }
    void SetNavigableActive(bool isActive) override;
    void RefreshSubNavList(bool includeInactive) override;

private:
    void Created() override { RefreshSubNavList(false); }

    MainMenuNavData::Id _id = MainMenuNavData::Id::Invalid;
    std::string _tileLocKey;
    std::string _helpTextLocKey;
    Asset<Sprite> _iconSprite;

    Ptr<MainMenuNavData::NavigableList> _navigableList;
};
