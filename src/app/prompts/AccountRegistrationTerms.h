#pragma once

#include <optional>
#include <string>
#include <vector>

#include "app/information/LegalController.h"
#include "engine/SceneObject.h"

class LongScroll;
class TabGroup;

// What a new player has to agree to before there is an account.
class AccountRegistrationTerms : public Component {
    DESCRIBED(AccountRegistrationTerms, Component)

public:
    Event<> OnBackPressed;
    Event<> OnCreatePressed;

    void Reset();
    void ShowTermsOf(std::string country);
    void WithdrawAgreement();
    // None while the player has not agreed.
    std::optional<std::vector<int32_t>> AgreedDocumentIds() const;

private:
    void Created() override;
    void Update();
    void ShowDocuments(const LegalDocumentsResponse& documents);
    static void ShowLoadError();

    Ref<Toggle> _createConfirmTermsToggle;
    Ref<Label> _createConfirmTermsToggleText;
    Ref<Button> _createConfirmBackButton;
    Ref<Button> _createConfirmCreateAcctButton;
    Ref<TabGroup> _termsTabNav;
    // The index is a LegalTextType.
    std::vector<Ref<Toggle>> _termsButtons;
    Ref<LongScroll> _termsLongScroll;
    Ref<SceneObject> _loadingUi;
    Ref<SceneObject> _esrbLogo;

    std::string _country;
    LegalController _legalController;
    LegalTextType _currentLegalTextType = LegalTextType::EULA;
    RoutineHandle _documentLoad;
};
