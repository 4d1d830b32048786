#pragma once

#include "assets/AssetBundleObject.h"

// Gives a mat its other table on phones. Only the one that is seen is loaded, because each fills the screen.
class PhoneTable : public Component {
    DESCRIBED(PhoneTable, Component)

public:
    // Ends when the table is there.
    Routine Load();

private:
    Ref<MeshRenderer> _usual, _onPhone;
    Ptr<AssetBundleObject> _usualLook, _lookOnPhone;
};
