#pragma once

#include <string>
#include <vector>

// What a client that crashes leaves behind for `ErrorReporting` to send in the next run.
namespace CrashReports {

std::string Folder();
std::vector<std::string> Waiting();
void RemoveAll();

// From now on a fatal signal or an exception that nobody catches writes a report: the version, the cause and the calls.
// It holds no text of the run, which could carry a token. With a file, it is added to that one and not sent.
void WriteOnCrash(const std::string& file = "");

}  // namespace CrashReports
