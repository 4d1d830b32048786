/*
 * Holds the avatars, with their races and emote packages, as separate lists in one collection.
 * Avatars refer to the other two by id, so several can share a race or a package, and the Find
 * methods of the collection turn such a reference into the record.
 */
#pragma once

#include "config/ResourceIds.h"
#include "config/match/UserEmoteType.h"

struct AvatarEmoteData {
    DESCRIBED(AvatarEmoteData)

    std::string PackageName;
    UserEmoteType EmoteType = UserEmoteType::Hello;
    LocalizedStringKey EmoteString;
    std::string EmoteAudio;
    uint32_t ContentPackIndex = 0;
};

struct AvatarEmotePackage : Record {
    DESCRIBED(AvatarEmotePackage, Record)

    UniqueResourceId ResourceId;
    std::vector<AvatarEmoteData> EmoteData;

    // None when the package has no emote of that type.
    const AvatarEmoteData* FindEmote(UserEmoteType type) const;
};

struct AvatarRaceData : Record {
    DESCRIBED(AvatarRaceData, Record)

    UniqueResourceId ResourceId;
    LocalizedStringKey Name;
    LocalizedStringKey Description;
    LocalizedStringKey Bonus;
    // For a player without a name.
    LocalizedStringKey GuestPlayerName;
};

struct AvatarData : Record {
    DESCRIBED(AvatarData, Record)

    // Players choose an avatar by its unique name.
    UniqueResourceId ResourceId;
    // Only a reference: it can name a race that the collection lacks, and `FindRace` then answers
    // none.
    UniqueResourceReference RaceId;
    UniqueResourceReference EmotePackage;
    std::string Image;
    std::string CircularImage;
    uint32_t ContentPackIndex = 0;
};

// No method here turns to `FallbackAvatar` by itself. A caller who finds no avatar has to look
// that one up by its id.
struct AvatarCollection : Record {
    DESCRIBED(AvatarCollection, Record)

    // For a player whose own avatar is not given.
    UniqueResourceReference FallbackAvatar;
    std::vector<Ptr<AvatarRaceData>> Races;
    std::vector<Ptr<AvatarData>> Avatars;
    std::vector<Ptr<AvatarEmotePackage>> EmotePackages;

    // Each answers the first match, or none.
    Ptr<AvatarData> FindAvatar(std::string_view uniqueName) const;
    Ptr<AvatarData> FindAvatar(int32_t id) const;
    // Reads only the reference in `avatar`, which therefore need not come from this collection.
    Ptr<AvatarRaceData> FindRace(const AvatarData& avatar) const;
    Ptr<AvatarEmotePackage> FindEmotePackage(const AvatarData& avatar) const;
};
