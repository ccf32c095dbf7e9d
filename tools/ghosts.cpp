// ./tool ghosts LEVEL...: lets computer drivers race on each level and stores their runs in its file, the
// fastest first. Of a level that comes with the game it also renews the RivalRuns.

#include "tools/shipping/Ghosts.h"

#include "engine/core/Log.h"
#include "tools/Project.h"
#include "tools/Tool.h"

#include <cstdio>
#include <exception>

int Run(int argumentCount, char** arguments) {
    if (argumentCount < 2) throw Misuse();
    Engine::Log::SetQuiet(true);
    int status = 0;
    for (int i = 1; i < argumentCount; ++i) {
        try {
            RecordGhosts(LevelFile(arguments[i]));
        } catch (const std::exception& error) {
            std::fprintf(stderr, "%s: %s\n", arguments[i], error.what());
            status = 1;
        }
    }
    return status;
}
