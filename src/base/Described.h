#pragma once

class ClassInfo;

// Root of everything that content can name by class: shared records and scene components. A class that also has other
// bases lists the described one first.
class Described {
public:
    virtual ~Described() = default;
    virtual const ClassInfo& GetClass() const = 0;
};
