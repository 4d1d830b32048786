#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "base/ClassWide.h"
#include "base/Enum.h"
#include "engine/Routine.h"

// The large file that a store delivers along with the client, where the client itself must be small. The platform
// brings the downloader that knows how to get it.
class ExpansionFiles {
public:
    NESTED_ENUM(DownloadStatus, uint8_t, None, Downloading, Completed, Cancelled, GeneralError);
    NESTED_ENUM(PermissionStatus, uint8_t, Ok, NeedsRestart, PermissionDenied, FileNotFound);

    // None where content is no part of the store's delivery.
    static ClassWide<ExpansionFiles*> OfPlatform;

    virtual ~ExpansionFiles() = default;

    // Both answers are empty when there is no such folder or file.
    virtual std::string FindFolder() = 0;
    virtual std::string FindMainFile(const std::string& folder) = 0;
    virtual Routine Fetch() = 0;
    virtual Routine Validate(std::string mainFile, std::function<void(PermissionStatus)> permissionCallback) = 0;

    // Reported through `AssetCatalog`, for `Fetch` and `Validate` to wait for.
    DownloadStatus Download = DownloadStatus::None;
    PermissionStatus Permission = PermissionStatus::Ok;

    // The main file is there and valid afterwards, or the log tells why not.
    static Routine Prepare();
};
