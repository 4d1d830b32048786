#pragma once

#include <string>
#include <vector>

#include "base/Enum.h"
#include "engine/Asset.h"
#include "engine/Ref.h"

class MainMenuNavigable;
class SceneObject;
class Sprite;

// The places of the menus, on two levels.
namespace MainMenuNavData {

// The first hundred is the top level, and each other one holds the tabs below one of its entries. `Root` stands for
// "not yet started" and is no entry.
ENUM(Id, int32_t, Invalid = -1, Root = 0, Main = 100, Solo, Versus, Profile, Store, Collection, Events,
     Solo_Story = 200, Solo_Arena, Solo_Practice, Solo_Puzzle, Vs_Arena = 300, Vs_Casual, Vs_Ranked,
     Events_Overview = 400, Events_WinRewards, Events_RankRewards, Events_Leaderboard, Profile_Overview = 500,
     Profile_MatchHistory, Profile_Stats, Profile_Collection, Profile_Titles, Profile_DailyLogIhn);

inline constexpr Id FirstMajorNavId = Id::Main;
inline constexpr Id LastMajorNavId = Id::Events;
inline constexpr Id FirstMinorNavId = Id::Solo_Story;
// The profile's pages lie beyond it.
inline constexpr Id LastMinorNavId = Id::Events_Leaderboard;

// In the direction that the order of the entries gives, against it, or without sliding.
ENUM(SlideStyle, int32_t, Normal, Reverse, None);

// Shared and never changed: whoever shows a list knows by its identity whether it is new.
struct NavigableList : Record {
    std::vector<Ref<MainMenuNavigable>> Entries;
};

// -1 when it is missing.
int GetIndexFromId(Id id, const Ptr<NavigableList>& navigableList);
// For what is not in the list, both look-ups log an error, and answer `Invalid` or none.
Id GetIdFromIndex(int index, const Ptr<NavigableList>& navigableList);
Ref<MainMenuNavigable> GetNavigableFromId(Id id, const Ptr<NavigableList>& navigableList);

bool HasEntries(const Ptr<NavigableList>& navigableList);
Ptr<NavigableList> GetChildNavigableList(const SceneObject& object, bool includeInactive);

}  // namespace MainMenuNavData

// One place of the menus, with those below it.
class MainMenuNavigable {
public:
    virtual ~MainMenuNavigable() = default;

    virtual MainMenuNavData::Id GetId() const = 0;
    virtual const std::string& GetTitleLocKey() const = 0;
    virtual const std::string& GetHelpTextLocKey() const = 0;
    virtual const Asset<Sprite>& GetIcon() const = 0;
    virtual std::vector<std::string> GetSubModeLocKeys() const = 0;
    virtual void SetSubMode(MainMenuNavData::Id navId) = 0;
    virtual Ptr<MainMenuNavData::NavigableList> GetSubNavigationList() const = 0;
    virtual void SetNavigableActive(bool isActive) = 0;
    virtual void RefreshSubNavList(bool includeInactive) = 0;
};
