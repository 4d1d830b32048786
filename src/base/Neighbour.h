#pragma once

#include <utility>

// Base of an interface through which a floor reaches a higher one. The interface's own bodies tell what holds where
// that floor is not there, as in tools and in tests of lower floors; `InstallNeighbours` puts the client's in place.
template <class Interface>
class Neighbour {
public:
    virtual ~Neighbour() = default;

    static Interface& Get() {
        static Interface absent;
        return _installed ? *_installed : absent;
    }

    // For the life of the process.
    template <class Implementation>
    static void Install() {
        static Implementation implementation;
        _installed = &implementation;
    }

    // Takes the place of the installed one while it lives.
    template <class Implementation>
    class Replaced : public Implementation {
    public:
        Replaced() : _before(std::exchange(_installed, this)) {}
        Replaced(const Replaced&) = delete;
        ~Replaced() override { _installed = _before; }

    private:
        Interface* _before;
    };

private:
    static inline Interface* _installed = nullptr;
};
