#pragma once

#include "engine/core/Application.h"

namespace Engine {

/// State that the whole program shares and that starts anew with every Application, so that runs within one
/// process, as in tests, know nothing of each other. Make it a static variable.
template <class T>
class PerRun {
public:
    T& operator*() {
        if (run != Application::runNumber()) {
            run = Application::runNumber();
            value = T();
        }
        return value;
    }
    T* operator->() { return &**this; }

private:
    T value{};
    int run = 0;
};

}  // namespace Engine
