#pragma once

#include <functional>
#include <string>

#include "engine/Component.h"
#include "services/core/ServiceHandlers.h"

// One of the `PlainDialogs`: asks the player to choose between two things, to agree to a document, or to keep one of
// two profiles.
class DefaultUserChoiceHandler : public Component {
    DESCRIBED(DefaultUserChoiceHandler, Component)

public:
    using Selected = std::function<void(UserChoice choice, const std::string& language)>;
    static void UserChoiceHandler(const std::string& titleText, const std::string& descriptionText,
                                  const std::string& firstOptionText, const std::string& secondOptionText,
                                  Selected selectionCallback);
    static void LegalChoiceHandler(const std::string& docName, const std::string& docUrl,
                                   std::function<void(bool accepted)> selectionCallback);
    static void ProfileChoiceHandler(const std::string& titleText, const std::string& descriptionText,
                                     const ProfileForOuidResponse& profile1, const ProfileForOuidResponse& profile2,
                                     std::function<void(UserChoice choice)> selectionCallback);
    static bool IsActive();

private:
    void GuiPass() override;
};
