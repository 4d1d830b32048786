/*
 * Loads the table material for the current layout and shows the matching renderer once the
 * material is on it, leaving the other renderer untouched.
 */
#include "match/board/mat/PhoneTable.h"

#include "engine/draw/MeshRenderer.h"
#include "ui/PlatformUtils.h"

DESCRIBE(PhoneTable, _usual, _onPhone, _usualLook, _lookOnPhone);

Routine PhoneTable::Load() {
    const bool isPhone = PlatformUtils::IsMobileLayout();
    const Ptr<AssetBundleObject> look = isPhone ? _lookOnPhone : _usualLook;
    co_await AssetBundleObject::Load({look});
    const Ref<MeshRenderer> table = isPhone ? _onPhone : _usual;
    // Without a look the table is still shown, with the material it already has.
    if (look)
        table->SetSharedMaterial(look->GetAsset<Material>());
    table->Object().SetActive(true);
}
