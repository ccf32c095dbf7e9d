#include "engine/core/Device.h"

#include <fstream>

const std::string& Engine::DeviceModel() {
    static const std::string model = [] {
        std::string name;
        std::getline(std::ifstream("/sys/class/dmi/id/product_name"), name);
        return name.empty() ? "PC" : name;
    }();
    return model;
}
