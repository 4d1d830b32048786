#pragma once

#include "engine/Asset.h"

// A text file below `content/texts/`.
class TextAsset final : public LoadedAsset {
    DESCRIBED(TextAsset, LoadedAsset)

public:
    std::string Text;
};

// Any file below `content/data/`, as it is.
class BytesAsset final : public LoadedAsset {
    DESCRIBED(BytesAsset, LoadedAsset)

public:
    std::string Bytes;
};
