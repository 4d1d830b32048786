/*
 * Replaces Xlib's error handler for the whole process with one that logs the refused request and
 * returns, after which Xlib carries on with the next one.
 */
#include "engine/device/DisplayFaults.h"

#include <X11/Xlib.h>

#include "base/Log.h"

void DisplayFaults::Outlive() {
    XSetErrorHandler([](Display* display, XErrorEvent* fault) {
        char reason[200] = "";
        XGetErrorText(display, fault->error_code, reason, sizeof(reason));
        Log::Warning("The display refuses request " + std::to_string(fault->request_code) + "." +
                     std::to_string(fault->minor_code) + ": " + reason + ". The client goes on without it.");
        return 0;
    });
}
