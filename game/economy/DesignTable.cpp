/*
 * Reads design tables line by line through the callback that each brings, strictly in the order of
 * the vector, so that a later table can look up what an earlier one has filled in.
 */
#include "game/economy/DesignTable.h"

#include "game/foundation/FileUtil.h"

Engine::Promise<> DesignTable::Read(Engine::Component& listener, std::vector<DesignTable> tables) {
    std::vector<Engine::Promise<std::string>> files;
    // All files are requested before the first wait.
    for (const DesignTable& table : tables)
        files.push_back(Utils::FileUtil::LoadStreamingAsset(listener, table.fileName));
    for (size_t i = 0; i < tables.size(); ++i) {
        const DesignTable& table = tables[i];
        const std::string text = co_await files[i];
        CSVReaderStreamingAssets reader(table.fileName, table.cells);
        reader.Read(text, [&] {
            reader.ReadHeadings(table.headings);
            while (reader.ReadNextLine()) table.readLine(reader);
        });
    }
}
