#include "config/looks/AvatarCollection.h"

#include <algorithm>

DESCRIBE(AvatarEmoteData) {
    FIELD(PackageName, NotBinary);
    FIELD(EmoteType);
    FIELD(EmoteString);
    FIELD(EmoteAudio);
    FIELD(ContentPackIndex);
}

DESCRIBE(AvatarEmotePackage) {
    FIELD(ResourceId);
    FIELD(EmoteData);
}

DESCRIBE(AvatarRaceData) {
    FIELD(ResourceId);
    FIELD(Name);
    FIELD(Description);
    FIELD(Bonus);
    FIELD(GuestPlayerName);
}

DESCRIBE(AvatarData) {
    FIELD(ResourceId);
    FIELD(RaceId);
    FIELD(EmotePackage);
    FIELD(Image);
    FIELD(CircularImage);
    FIELD(ContentPackIndex);
}

DESCRIBE(AvatarCollection) {
    FIELD(FallbackAvatar);
    FIELD(Races);
    FIELD(Avatars);
    FIELD(EmotePackages);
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
