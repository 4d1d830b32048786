#pragma once

#include <memory>
#include <string>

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
    // Shared, so that another thread can read them without a copy.
    std::shared_ptr<const std::string> Bytes;
};
