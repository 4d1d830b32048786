#include "config/looks/AvatarCollection.h"

#include <algorithm>

DESCRIBE(AvatarEmoteData) {
    FIELD(PackageName, NotBinary);
    FIELDS(EmoteType, EmoteString, EmoteAudio, ContentPackIndex);
}

DESCRIBE(AvatarEmotePackage) {
    FIELDS(ResourceId, EmoteData);
}

DESCRIBE(AvatarRaceData) {
    FIELDS(ResourceId, Name, Description, Bonus, GuestPlayerName);
}

DESCRIBE(AvatarData) {
    FIELDS(ResourceId, RaceId, EmotePackage, Image, CircularImage, ContentPackIndex);
}

DESCRIBE(AvatarCollection) {
    FIELDS(FallbackAvatar, Races, Avatars, EmotePackages);
}

const AvatarEmoteData* AvatarEmotePackage::FindEmote(UserEmoteType type) const {
    auto found = std::ranges::find(EmoteData, type, &AvatarEmoteData::EmoteType);
    return found == EmoteData.end() ? nullptr : &*found;
}

Ptr<AvatarData> AvatarCollection::FindAvatar(std::string_view uniqueName) const {
    auto found = std::ranges::find(
        Avatars, uniqueName, [](const Ptr<AvatarData>& avatar) -> auto& { return avatar->ResourceId.UniqueName; });
    return found == Avatars.end() ? nullptr : *found;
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
