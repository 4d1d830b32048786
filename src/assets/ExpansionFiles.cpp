/*
 * Makes sure that the platform's main OBB file is there: finds it, or fetches it, and then has it
 * validated. It ends early when the platform has no downloader or no folder, or when the fetch
 * brings no file.
 */
#include "assets/ExpansionFiles.h"

#include "base/Log.h"

ClassWide<ExpansionFiles*> ExpansionFiles::OfPlatform;

static void LogPermission(ExpansionFiles::PermissionStatus status) {
    using enum ExpansionFiles::PermissionStatus;
    switch (status) {
        case Ok:
            return Log::Info("OBB downloader: Permissions OK");
        case NeedsRestart:
            return Log::Info("OBB downloader: Permission changed");
        case PermissionDenied:
            return Log::Error("OBB downloader: ERROR - PERMISSION DENIED");
        // FileNotFound has no case of its own and is logged here.
        default:
            return Log::Error("OBB downloader: UNDEFINED STATUS CODE ON OBB PERMISSIONS");
    }
}

Routine ExpansionFiles::Prepare() {
    ExpansionFiles* files = *OfPlatform;
    if (!files)
        co_return;
    std::string folder = files->FindFolder();
    if (folder.empty()) {
        Log::Error("Could not get expansion file path from device.  Perhaps external write access not given?");
        co_return;
    }
    std::string mainFile = files->FindMainFile(folder);
    if (!mainFile.empty()) {
        Log::Info("Main OBB found at: " + mainFile);
    } else {
        Log::Info("Main OBB not found at " + mainFile + ".  Downloading");
        co_await files->Fetch();
        // Fetch() returns no result, so a second search is what tells whether it worked.
        mainFile = files->FindMainFile(folder);
        if (mainFile.empty()) {
            Log::Error("OBB DOWNLOAD FAILED!");
            co_return;
        }
        Log::Info("OBB successfully downloaded at " + mainFile);
    }
    // Reached both for a file found at once and for one just fetched.
    co_await files->Validate(mainFile, &LogPermission);
}
