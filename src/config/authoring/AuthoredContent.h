#pragma once

#include <memory>

#include "config/authoring/SourceText.h"
#include "config/loading/SourceForm.h"

// The source folder in the hands of its authors: finds their mistakes and keeps up to date what follows from the rest,
// such as ids.
class AuthoredContent {
public:
    explicit AuthoredContent(std::string folder);

    // "PATH: Line 3, column 5: ...". Without any, the content below is complete.
    std::vector<std::string> Findings;
    // Single files that are not there; their sections stay empty.
    std::vector<std::string> MissingFiles;
    Ptr<GameConfiguration> Content = Make<GameConfiguration>();

    // Files that are not up to date, as they should be. Everything that authors wrote stays as it is.
    struct Change {
        std::string Path;
        std::string Text;
    };
    std::vector<Change> FindChanges() const;

private:
    struct File {
        std::string Path;
        std::string Text;
        const SourceForm::Section* Section = nullptr;
        SourceNode Root;
        // As it was read, and as it should be.
        std::shared_ptr<void> Before;
        std::shared_ptr<void> After;
    };

    void CheckFiles();
    void ReadFiles();
    void PutTogether();

    std::string _folder;
    std::vector<File> _files;
};
