#pragma once

#include <memory>
#include <utility>

namespace Engine {

/// How many Applications there have been in this process, the current one included.
int RunNumber();

/// A value that the whole program shares and that starts anew with every Application, so that runs within one
/// process, as in tests, know nothing of each other. It is made at its first use. Make it a static variable;
/// a class with functions of its own is better a Service.
template <class T>
class PerRun {
public:
    T& operator*() {
        if (run != RunNumber()) {
            const auto old = std::exchange(value, std::make_unique<T>());
            run = RunNumber();
        }
        return *value;
    }
    T* operator->() { return &**this; }

private:
    std::unique_ptr<T> value;
    int run = -1;  ///< that the value belongs to
};

/// Tells the first time in each run from all others: `if (isFirstTime()) ...`. Make it a static variable.
class Once {
public:
    bool operator()() { return !std::exchange(*hasBeen, true); }

private:
    PerRun<bool> hasBeen;
};

}  // namespace Engine
