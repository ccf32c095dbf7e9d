/*
 * Deals out invented names and pictures from shuffled orders that stay the same on one device.
 * Only a seed and two places are kept in the preferences; the orders themselves are made again
 * from the seed in each run and shared by all generators. The constructor makes the orders if need
 * be and picks up the places, the Next methods read an entry and move the place on, and Save has
 * the preferences written.
 */
#include "game/economy/RandomProfileGenerator.h"

#include "engine/core/Application.h"
#include "engine/core/PerRun.h"
#include "engine/data/Resources.h"
#include "game/foundation/ListExt.h"

#include <array>
#include <numeric>

namespace {

// Renaming the seed's key would give a device new orders, and renaming one of the others would
// start that order from its beginning.
constexpr const char* seedKey = "random_profile_seed";
constexpr const char* firstNameKey = "random_profile_first_name";
constexpr const char* pictureKey = "random_profile_picture";
constexpr int numPictures = 99;

// The orders hold indices into this table. Adding, removing or moving an entry therefore changes
// which names a device meets next, even though its seed and place stay the same.
constexpr std::array firstNames{
    "Lola",   "Oscar",     "Ivy",    "Caleb",  "Bo",     "Gina",   "Josie",  "Amos",      "Adrian",
    "Camila", "Dave",      "Laura",  "Nora",   "Lotta",  "Alba",   "Quinn",  "Ruth",      "Noah",
    "Milo",   "Iris",      "Abel",   "Arthur", "Ralph",  "Jamal",  "Gemma",  "Agnes",     "Nadia",
    "Hector", "Petra",     "Ezra",   "Edith",  "Jonas",  "Cyrus",  "Gwen",   "Stan",      "Eva",
    "Nico",   "Celia",     "Lars",   "Aaron",  "Cora",   "Leo",    "Dora",   "Heidi",     "Jake",
    "Jack",   "Gus",       "Marco",  "Ira",    "Rosa",   "Maya",   "Flora",  "Linus",     "Pia",
    "Fabian", "Sofia",     "Hank",   "Nina",   "Ramona", "Carmen", "Ben",    "Björn",     "Enzo",
    "Leif",   "Felix",     "Esther", "Diego",  "Sven",   "Malik",  "Lou",    "Birgit",    "Harry",
    "Igor",   "Sara",      "Rita",   "Daniel", "Ella",   "Ada",    "Jenny",  "Dexter",    "Kai",
    "Karin",  "Isaac",     "Theo",   "Clara",  "Aldo",   "Henrik", "Jada",   "Elmer",     "Nell",
    "Nils",   "Alejandra", "Elin",   "Ned",    "Klaus",  "Lina",   "Dana",   "Hazel",     "Lucas",
    "Cleo",   "Leah",      "Farah",  "Ingrid", "Juan",   "Hana",   "Aiko",   "Kim",       "Luna",
    "Arne",   "Kenji",     "Ines",   "Astrid", "Ebba",   "Erik",   "Odin",   "Ruben",     "Frida",
    "Moses",  "Pablo",     "Signe",  "Dag",    "Johan",  "Sam",    "Ethan",  "Ted",       "Finn",
    "Alicia", "Emil",      "Penny",  "Emma",   "Frank",  "Hugo",   "Jules",  "Kate",      "George",
    "Jed",    "Lena",      "Duncan", "Otto",   "Anika",  "Silas",  "Ike",    "Della",     "Bianca",
    "Dario",  "Mateo",     "Gabe",   "Mia",    "Bram",   "Maja",   "Casper", "Ravi",      "Fiona",
    "Carl",   "Marge",     "Alva",   "Eli",    "Stella", "Tara",   "Omar",   "Mika",      "Pete",
    "Selma",  "Olga",      "Oliver", "Elias",  "Bruno",  "Max",    "Anders", "Jean-Paul", "Mary-Ann",
    "Ayla",   "Elsa",      "Anton",  "Jasper", "Joel",   "Axel",   "Alex",   "Eddie",     "Liam",
    "Andrea", "Mina",      "Ida",    "Bea",    "Mabel",  "Ari",    "Amir",   "Paula",     "Ivan",
    "Chloe",  "Greta",
};

// No order or saved place refers to these, so entries can be added or moved without touching what
// a device has stored.
constexpr std::array lastNames{
    "Kim",       "Bridges",  "Eriksen",  "Reed",     "Lewis",    "Nguyen",  "Day",      "Hughes",
    "Perez",     "Quist",    "Ferrari",  "Sato",     "Cooper",   "Bell",    "Baxter",   "Le roux",
    "Grant",     "Heath",    "Frost",    "Pierce",   "Ekström",  "Johnson", "Burke",    "Davis",
    "Clark",     "Rivera",   "Alvarez",  "Gruber",   "Eaton",    "Hoffman", "Farmer",   "Hansen",
    "Jansson",   "Flores",   "Chen",     "Palmer",   "Baldwin",  "Keller",  "Costa",    "Griffin",
    "Silva",     "Reyes",    "Dunn",     "Gordon",   "Ito",      "Price",   "Nash",     "Baker",
    "Howard",    "Campbell", "Lynch",    "Moss",     "Nolan",    "Crane",   "Morgan",   "Byrne",
    "Fletcher",  "Fischer",  "Evans",    "Parker",   "Murphy",   "Ryan",    "Olsen",    "Koch",
    "Patel",     "Bishop",   "Jackson",  "Ackerman", "Adler",    "Klein",   "Ford",     "Hayes",
    "Ibarra",    "Singh",    "Schmidt",  "Blake",    "Larsen",   "Berg",    "Santos",   "Bloom",
    "Harper",    "Lund",     "Doyle",    "Cruz",     "Barnes",   "Morales", "Garcia",   "Dawson",
    "Boone",     "Hill",     "Hunt",     "De Vries", "Mason",    "Bennett", "Miller",   "Jensen",
    "Gardner",   "Jones",    "Garza",    "Kelly",    "Da Silva", "Fox",     "Petersen", "Martin",
    "Pearson",   "Cole",     "Tanaka",   "Shaw",     "Ramirez",  "Becker",  "Briggs",   "Banks",
    "Cortez",    "King",     "Novak",    "Hopkins",  "Nelson",   "Cook",    "Foster",   "Rossi",
    "Bowen",     "Calder",   "Drake",    "Carlsen",  "Holm",     "Ahlgren", "Lopez",    "Asher",
    "Moore",     "Lee",      "Curtis",   "Dixon",    "Holt",     "Duarte",  "Cross",    "Nilsson",
    "Gibson",    "Lind",     "Meyer",    "Diaz",     "Gupta",    "Cohen",   "Rhodes",   "Owens",
    "Ellis",     "Bosch",    "Forsberg", "Ochoa",    "Steele",   "Mills",   "Castillo", "Haas",
    "Mendez",    "Dahl",     "Andersen", "Marsh",    "Clay",     "Porter",  "Engel",    "Graves",
    "Van buren", "Carter",   "Bolton",   "Frank",    "Lambert",  "Lake",    "Knight",   "Lane",
    "Brook",     "Burns",    "Kowalski", "Sundberg", "Ortega",   "Greene",  "Edwards",  "Perry",
    "Van dijk",  "Hart",     "Stone",    "Dalton",   "Black",    "Archer",  "Park",     "Hale",
    "Boyd",      "Miles",    "Chavez",   "Myers",    "Abbott",   "Brandt",
};

// The first names are indices from 0 into the table above; the pictures are numbers from 1 that go
// into the resource name as they are.
struct Orders {
    std::vector<int> firstNames, pictures;
};
Engine::PerRun<Orders> orders;

void MakeOrders() {
    Engine::Application& application = Engine::Application::Current();
    int seed = application.preferences.GetInt(seedKey);
    // Zero stands for a seed that has not been made yet, which is why the draw below begins at 1.
    if (seed == 0) {
        seed = application.random.Int(1, 9999999);
        application.preferences.SetInt(seedKey, seed);
    }
    // The orders are the device's; what everybody else draws does not notice them.
    const Engine::Random shared = application.random;
    // The shuffles take no generator of their own, so the seeded one stands in for the
    // application's while they run. Both lists draw from it in turn: shuffling the pictures first
    // would change both orders on devices that already have a seed.
    application.random = Engine::Random(static_cast<uint64_t>(seed));
    orders->firstNames = RandomProfileGenerator::CreateRandomList(0, static_cast<int>(firstNames.size()));
    orders->pictures = RandomProfileGenerator::CreateRandomList(1, numPictures);
    // Put back only after both shuffles; otherwise later draws all over the game would follow from
    // the device's seed.
    application.random = shared;
}

// Where an order goes on; another version may have had more entries.
size_t LoadPlace(const char* key, size_t size) {
    // A negative number would become a huge one as size_t, so it is raised to 0 first. With 99
    // entries a saved 120 becomes 21, and a saved -3 becomes 0.
    return static_cast<size_t>(std::max(Engine::Application::Current().preferences.GetInt(key), 0)) % size;
}

void Advance(size_t& place, const char* key, size_t size) {
    // After the last entry of a list the place returns to 0.
    place = (place + 1) % size;
    // Noted at once, so the next generator goes on from here even within the same run.
    Engine::Application::Current().preferences.SetInt(key, static_cast<int>(place));
}

}  // namespace

RandomProfileGenerator::RandomProfileGenerator() {
    // An empty list means that this run has no orders yet; later generators find them made.
    if (orders->firstNames.empty()) MakeOrders();
    // The places are read once, here. A generator does not notice how far another one moves on
    // afterwards.
    currentFirstName = LoadPlace(firstNameKey, firstNames.size());
    currentPicture = LoadPlace(pictureKey, numPictures);
}

std::string RandomProfileGenerator::NextName() {
    // Last names are drawn afresh from the shared generator and may repeat at any time. The upper
    // bound has to be exclusive, since the result serves as an index.
    const int last = Engine::Application::Current().random.Int(0, static_cast<int>(lastNames.size()));
    // Two steps: the place picks an entry of the order, and that entry is the index into the table
    // of names.
    const auto first = static_cast<size_t>(orders->firstNames[currentFirstName]);
    Advance(currentFirstName, firstNameKey, firstNames.size());
    return std::string(firstNames[first]) + ' ' + lastNames[static_cast<size_t>(last)];
}

std::shared_ptr<Engine::Texture> RandomProfileGenerator::NextPicture() {
    // At place 0 the chance is not even tried, so the first picture of the order is not passed
    // over. When the chance does strike, the place stays, and the picture is still there for a
    // later opponent.
    if (currentPicture > 0 && RandomExt::Percent(0.4f)) return nullptr;
    if (currentPicture == numPictures - 1) return nullptr;
    const int number = orders->pictures[currentPicture];
    // Moved on before loading, so a picture that cannot be loaded is not tried again on the next
    // call.
    Advance(currentPicture, pictureKey, numPictures);
    return Engine::Resources::Load<Engine::Texture>("ProfilePictures/male" + std::to_string(number));
}

void RandomProfileGenerator::Save() const {
    Engine::Application::Current().preferences.Save();
}

std::vector<int> RandomProfileGenerator::CreateRandomList(int start, int size) {
    // A negative size counts as 0 and gives an empty list.
    std::vector<int> list(static_cast<size_t>(std::max(size, 0)));
    // Numbering first and shuffling after puts each number in exactly once: start 1 and size 3
    // give 1, 2 and 3 in some order.
    std::iota(list.begin(), list.end(), start);
    ListExt::Randomize(list);
    return list;
}
