#include "match/board/mat/PhoneTable.h"

#include "engine/SceneObject.h"
#include "ui/PlatformUtils.h"

DESCRIBE(PhoneTable) {
    FIELD(_usual);
    FIELD(_onPhone);
}

void PhoneTable::Created() {
    const bool isPhone = PlatformUtils::IsMobileLayout();
    _usual->SetActive(!isPhone);
    _onPhone->SetActive(isPhone);
}
