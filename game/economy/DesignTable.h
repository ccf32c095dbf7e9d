#pragma once

#include "game/foundation/CSVReaderStreamingAssets.h"

/// One of the tables in assets/data that designers fill.
struct DesignTable {
    std::string fileName;
    int cells = 0;     ///< of each line
    int headings = 0;  ///< lines at the top that hold no data; the last one names the columns
    /// Takes the cells of a line, and may go on to the next ones.
    std::function<void(CSVReaderStreamingAssets& line)> readLine;

    /// Loads tables at once and reads them one after the other. What is wrong in one rejects the promise,
    /// with file, line and cell.
    static Engine::Promise<> Read(Engine::Component& listener, std::vector<DesignTable> tables);
};
