/*
 * Describes the avatar records and resolves the references between them. An avatar names its race
 * and its emote package by id, and the collection looks those ids up in its own lists.
 */
#include "config/looks/AvatarCollection.h"

#include "base/Lists.h"

DESCRIBE(AvatarEmoteData) {
    // Carries a flag that the other fields lack, so it needs a `FIELD` of its own.
    FIELD(PackageName, NotBinary);
    FIELDS(EmoteType, EmoteString, EmoteAudio, ContentPackIndex);
}

DESCRIBE(AvatarEmotePackage, ResourceId, EmoteData);
DESCRIBE(AvatarRaceData, ResourceId, Name, Description, Bonus, GuestPlayerName);
DESCRIBE(AvatarData, ResourceId, RaceId, EmotePackage, Image, CircularImage, ContentPackIndex);
DESCRIBE(AvatarCollection, FallbackAvatar, Races, Avatars, EmotePackages);

const AvatarEmoteData* AvatarEmotePackage::FindEmote(UserEmoteType type) const {
    // The pointer leads into `EmoteData` and holds only while that list is unchanged.
    return Lists::Find(EmoteData, type, &AvatarEmoteData::EmoteType);
}

Ptr<AvatarData> AvatarCollection::FindAvatar(std::string_view uniqueName) const {
    // Returns a reference, so no name is copied for each avatar compared.
    return Lists::Find(Avatars, uniqueName,
                       [](const Ptr<AvatarData>& avatar) -> auto& { return avatar->ResourceId.UniqueName; });
}

Ptr<AvatarData> AvatarCollection::FindAvatar(int32_t id) const {
    return FindById(Avatars, id);
}

Ptr<AvatarRaceData> AvatarCollection::FindRace(const AvatarData& avatar) const {
    return FindById(Races, avatar.RaceId.resourceId);
}

Ptr<AvatarEmotePackage> AvatarCollection::FindEmotePackage(const AvatarData& avatar) const {
    return FindById(EmotePackages, avatar.EmotePackage.resourceId);
}
