#pragma once

#include <vector>

#include "engine/Component.h"
#include "ui/settings/SettingsData.h"

// One thing of a scene, and from which quality on it is drawn and drawn well.
struct ScabilityEntry {
    DESCRIBED(ScabilityEntry)

    using VideoQuality = SettingsData::VideoQuality;

    // Either may be missing. A mesh may also be a picture.
    Ref<Renderer> mesh;
    Ref<ParticleSystem> particles;
    VideoQuality drawRequirementLevel = VideoQuality::VeryLow;
    VideoQuality mobileDrawRequirementLevel = VideoQuality::VeryLow;
    VideoQuality highQualityMaterialLevel = VideoQuality::VeryLow;
    VideoQuality highQualityMaterialMobileLevel = VideoQuality::VeryLow;
};

// Fits a scene to the quality that the player chose.
class Scalability : public Component {
    DESCRIBED(Scalability, Component)

public:
    // "Auto" shows everything.
    void UpdateQualityLevel(SettingsData::VideoQuality newQuality);
    static bool QualityRequirementMet(SettingsData::VideoQuality current, SettingsData::VideoQuality threshold);
    // "Auto" is a choice of the player, and no level that a thing could require.
    static SettingsData::VideoQuality ClampQualityLevel(SettingsData::VideoQuality quality);

private:
    // Particles begin anew whenever they become active.
    void Enabled() override { FollowSettings(); }
    void FirstFrame() override { FollowSettings(); }
    void FollowSettings();
    void FieldsWritten() override;

    std::vector<ScabilityEntry> scalabilityEntries;
};
