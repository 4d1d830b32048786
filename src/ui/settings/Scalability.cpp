/*
 * Switches the meshes and particles of a scene by video quality. FollowSettings reads the player's
 * choice and gives it to UpdateQualityLevel, which holds it against two thresholds for each entry,
 * one for being drawn and one for the better material. Mobile platforms have their own pair.
 */
#include "ui/settings/Scalability.h"

#include <algorithm>

#include "engine/motion/ParticleSystem.h"
#include "ui/PlatformUtils.h"
#include "ui/settings/SettingsManager.h"

DESCRIBE(ScabilityEntry, mesh, particles, drawRequirementLevel, mobileDrawRequirementLevel, highQualityMaterialLevel,
         highQualityMaterialMobileLevel);
DESCRIBE(Scalability, scalabilityEntries);

static constexpr const char* HighQualityShaderKeyword_ = "_HIGHQUALITY_ON";

static void SetHighQuality(Renderer& renderer, bool isHigh) {
    // A renderer without a material is passed over. The keyword goes to the renderer's own
    // material, not to the shared one.
    if (renderer.SharedMaterial())
        renderer.OwnMaterial()->SetKeyword(HighQualityShaderKeyword_, isHigh);
}

bool Scalability::QualityRequirementMet(SettingsData::VideoQuality current, SettingsData::VideoQuality threshold) {
    // Relies on the enum running from the lowest quality to the highest. Meeting the threshold
    // exactly is enough.
    return current >= threshold;
}

SettingsData::VideoQuality Scalability::ClampQualityLevel(SettingsData::VideoQuality quality) {
    // "Auto" sorts above High, so as a threshold it would shut out players who chose High.
    return std::min(quality, SettingsData::VideoQuality::High);
}

void Scalability::FieldsWritten() {
    for (ScabilityEntry& entry : scalabilityEntries) {
        for (auto* level : {&entry.drawRequirementLevel, &entry.mobileDrawRequirementLevel,
                            &entry.highQualityMaterialLevel, &entry.highQualityMaterialMobileLevel})
            *level = ClampQualityLevel(*level);
    }
}

void Scalability::FollowSettings() {
    // Without a settings manager the scene stays as it is.
    if (auto settings = SettingsManager::Instance())
        UpdateQualityLevel(settings->GetSettings().Quality);
}

void Scalability::UpdateQualityLevel(SettingsData::VideoQuality newQuality) {
    bool isMobile = PlatformUtils::IsMobilePlatform();
    for (const ScabilityEntry& entry : scalabilityEntries) {
        const bool isVisible =
            QualityRequirementMet(newQuality, isMobile ? entry.mobileDrawRequirementLevel : entry.drawRequirementLevel);
        // Apart from isVisible: an entry with VeryLow for drawing and High for its material is
        // drawn at VeryLow with the keyword off.
        const bool isHigh = QualityRequirementMet(
            newQuality, isMobile ? entry.highQualityMaterialMobileLevel : entry.highQualityMaterialLevel);
        if (entry.mesh) {
            entry.mesh->SetEnabled(isVisible);
            SetHighQuality(*entry.mesh, isHigh);
        }
        if (entry.particles) {
            if (!isVisible) {
                // Stopping only ends the supply of new particles; Clear removes those still in the
                // air.
                entry.particles->StopEmitting();
                entry.particles->Clear();
            }
            SetHighQuality(*entry.particles, isHigh);
        }
    }
}
