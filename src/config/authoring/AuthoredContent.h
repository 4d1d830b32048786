#pragma once

#include <memory>

#include "config/authoring/SourceText.h"
#include "config/loading/SourceForm.h"

// The source folder in the hands of its authors: finds their mistakes and keeps up to date what follows from the rest,
// such as ids.
class AuthoredContent {
public:
    explicit AuthoredContent(std::string folder);

    // Mistakes, as "PATH: Line 3, column 5: ...". Without any, `Content` is complete.
    std::vector<std::string> Findings;
    // Files that the folder lacks. Their sections of `Content` stay empty.
    std::vector<std::string> MissingFiles;
    Ptr<GameConfiguration> Content = Make<GameConfiguration>();

    // Files that are not up to date, with the text that they should have. Everything that authors wrote stays as it is.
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
        // What the file holds as it was read, and as it should be.
        std::shared_ptr<void> Before;
        std::shared_ptr<void> After;
    };

    void CheckFiles();
    void ReadFiles();
    void PutTogether();

    std::string _folder;
    std::vector<File> _files;
};
