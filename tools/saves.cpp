// ./tool saves FOLDER: saves a record with the next number again and again, until somebody kills it. It first
// prints the number that the folder holds, then each one that is saved for good. What a kill at any moment
// leaves behind tells how safe the player's files are.

#include "engine/core/Application.h"
#include "game/backend/GamePaths.h"
#include "game/foundation/FileUtil.h"

#include <algorithm>
#include <cstdio>
#include <vector>

namespace {

struct Record {
    int number = 0;
    std::vector<int> copies;  ///< make it large enough to be killed in the middle of writing
    ENGINE_DESCRIBE(Record, (), number, copies)

    bool isWhole() const {
        return copies.size() == 20000 &&
               std::all_of(copies.begin(), copies.end(), [&](int copy) { return copy == number; });
    }
};

void Print(int number) {
    std::printf("%d\n", number);
    std::fflush(stdout);
}

}  // namespace

int main(int argumentCount, char** arguments) {
    if (argumentCount != 2) {
        std::fputs("usage: ./tool saves FOLDER\n", stderr);
        return 2;
    }
    Engine::Log::SetQuiet(true);
    Engine::Application application({.dataFolder = arguments[1]});
    const Utils::Path file = GamePaths::userData().WithFileName("record.qrux");

    Record record;
    if (file.Exists()) {
        const auto loaded = Utils::FileUtil::LoadJsonFile<Record>(application.helper(), file);
        application.RunFrame();
        if (!loaded.isResolved() || !loaded.value().isWhole()) {
            std::fputs("The record is damaged\n", stderr);
            return 1;
        }
        record = loaded.value();
    }
    Print(record.number);
    for (;;) {
        ++record.number;
        record.copies.assign(20000, record.number);
        Utils::FileUtil::SaveJsonFile(file, record).Done([number = record.number] { Print(number); });
        application.RunFrame();
    }
}
