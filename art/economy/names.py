"""Every name of the economy, "English | Swedish". Numbers stand in generate.py."""


def pairs(text):
    return [tuple(half.strip() for half in line.split("|")) for line in text.strip().splitlines()]


def named(text):
    """Names in reading order: "English / Swedish | English / Swedish"."""
    return [tuple(half.strip() for half in name.split("/"))
            for name in text.strip().replace("\n", "|").split("|")]


# A line for each tier: common, rare, epic.
PARTS = {
    "bar": """
        Bent Broomstick / Krokigt kvastskaft | Farm Gate / Grinden | Grandpa's Mustache / Morfars mustasch
        Shopping Cart / Kundvagnen | Towel Rack / Handduksstången | Bull Wrangler / Tjurtämjaren
        Curtain Rod / Gardinstången | Deck Chair / Solstolen | Steering Committee / Styrgruppen
        Second Opinion / Andra åsikten | Firm Handshake / Fasta handslaget | Viking Oar / Vikingaåran
        Wind Divider / Vinddelaren | Elbow Room / Armbågsrummet | Longhorn Deluxe / Långhorn Deluxe
        Sky Hook / Himmelskroken | Tightrope / Lindansaren | Antler Royale / Kungshornet
        Gravity's Leash / Tyngdlagens koppel | Compass Needle / Kompassnålen | The Last Word / Sista ordet""",
    "engine": """
        Sewing Machine / Symaskinen | Lawn Tickler / Gräskittlaren | Angry Kettle / Arga kitteln
        Popcorn Popper / Popcornmaskinen | Thumper 125 / Dunkaren 125 | Bumblebee Choir / Humlekören
        Moped's Revenge / Mopedens hämnd | Thumper 250 / Dunkaren 250 | Espresso Express / Espressotåget
        Stubborn Mule / Envisa mulan | Goose Chaser / Gåsjagaren | Sunday Thunder / Söndagsåskan
        Barn Shaker / Ladskakaren | Thunder Uncle / Åskfarbrorn | Two-Headed Goat / Tvåhövdade geten
        Night Neighbor / Nattgrannen | Cliff Climber / Klippklättraren | Iron Lullaby / Järnvaggvisan
        Small Volcano / Lilla vulkanen | Meteor Mill / Meteorkvarnen | Big Bang Betty / Big Bang-Berta""",
    "ecu": """
        Abacus / Kulramen | Pocket Calculator / Miniräknaren | Clever Toaster / Smarta brödrosten
        Alarm Clock / Väckarklockan | Talking Parrot / Pratande papegojan | Homework Helper / Läxhjälpen
        Fax Machine / Faxen | Fuse Whisperer / Säkringsviskaren | Chess Grandma / Schackmormorn
        Spare Brain / Reservhjärnan | Map Reader / Kartläsaren | Mind Reader / Tankeläsaren
        Spark Accountant / Gnistrevisorn | Octane Poet / Oktanpoeten | Quick Thinker / Snabbtänkaren
        Storm Forecaster / Stormprofeten | Crystal Ball / Kristallkulan | Professor Zap / Professor Zap
        Moon Computer / Måndatorn | Deep Rumble / Djupa mullret | The Know-It-All / Besserwissern""",
    "suspension": """
        Mattress Spring / Madrassresåren | Pogo Stick / Hoppstyltan | Trampoline / Studsmattan
        Sofa Cushion / Soffkudden | Knee Bender / Knäböjaren | Marshmallow Fork / Marshmallowgaffeln
        Bunk Bed / Våningssängen | Soft Landing / Mjuklandaren | Frog Legs / Grodbenen
        Whoop Eater / Guppätaren | Seventh Heaven / Sjunde himlen | Kangaroo Kit / Kängurusatsen
        Ditch Jumper / Dikeshopparen | Feather Bed / Fjäderbädden | Moon Leap / Månsprånget
        Rubber Ladder / Gummistegen | Cat Landing / Kattlandaren | Knee Saver / Knäräddaren
        Bounce House / Hoppborgen | Gentle Giant / Snälla jätten | Flying Carpet / Flygande mattan""",
    "exhaust": """
        Short Pipe / Korta röret | Garden Hose / Trädgårdsslangen | Tin Trumpet / Plåttrumpeten
        Soup Can / Soppburken | Kazoo / Kazoon | Foghorn / Mistluren
        Drainpipe / Stupröret | Party Horn / Festtutan | Swamp Trombone / Träsktrombonen
        Stove Pipe / Kaminröret | Choir Boy / Gossopranen | Neighbor's Nightmare / Grannens mardröm
        Rain Gutter / Hängrännan | Whistling Otter / Visslande uttern | Brass Section / Blåssektionen
        Chimney / Skorstenen | Dragon Cough / Drakhostan | Opera Singer / Operasångaren
        Rocket Leftover / Raketresten | Thunder Flute / Åskflöjten | Dragon Solo / Drakens solo""",
    "plastic": """
        Lunch Box / Matlådan | Bathtub / Badkaret | Rubber Duck / Badankan
        Bucket and Spade / Hink och spade | Picnic Set / Picknicksetet | Flamingo Float / Flamingoringen
        Garden Chair / Trädgårdsstolen | Lemon Peel / Citronskalet | Parade Coat / Paradrocken
        Yogurt Lid / Yoghurtlocket | Paper Plane / Pappersplanet | Sunday Suit / Söndagskostymen
        Fly Swatter / Flugsmällan | Sailcloth / Segelduken | Tiger Costume / Tigerdräkten
        Eggshell / Äggskalet | Beetle Back / Skalbaggsryggen | Peacock Tail / Påfågelstjärten
        Soap Bubble / Såpbubblan | Falling Star / Stjärnfallet | Crown Jewels / Kronjuvelerna""",
    "tires": """
        Bald Eagles / Kala örnar | Doughnuts / Munkar | Gravel Chewers / Grustuggare
        Soggy Boots / Blöta stövlar | Puddle Pals / Pölkompisar | Moss Munchers / Mossmumsare
        Doormats / Dörrmattor | Mud Hooks / Lerkrokar | Badger Claws / Grävlingsklor
        Cheese Graters / Rivjärn | Bramble Boots / Björnbärskängor | Goat Hooves / Getklövar
        Golf Shoes / Golfskor | Sand Sharks / Sandhajar | Root Canals / Rotfyllningar
        Crampons / Broddar | Cliff Huggers / Klippkramare | Gecko Feet / Geckofötter
        Tractor Dreams / Traktordrömmar | Moon Rovers / Månbilar | World Eaters / Världsätare""",
    "wheels": """
        Stroller Wheels / Barnvagnshjul | Cart Wheels / Kärrhjul | Circus Hoops / Cirkusringar
        Barrow Wheels / Skottkärrehjul | Frying Pans / Stekpannor | Merry-Go-Rounds / Karuseller
        Pizza Cutters / Pizzaskärare | Egg Beaters / Elvispar | Sundials / Solur
        Spinning Plates / Snurrande tallrikar | Cheese Wheels / Ostar | Windmills / Väderkvarnar
        Roulettes / Rouletter | Saw Blades / Sågklingor | Halos / Glorior
        Cyclones / Cykloner | Spinning Tops / Snurror | Saturn Rings / Saturnusringar
        Time Machines / Tidsmaskiner | Perpetuals / Evighetsmaskiner | Full Moons / Fullmånar""",
}

# A brand, its grade, and the pattern that its gear and decals carry.
BRANDS = {
    "Loud Goose": (1, "feathers, an open beak", "Feathers | fjädrar"),
    "Third Elbow": (1, "crooked zigzag lines", "Zigzag | sicksack"),
    "Dusty Otter": (2, "paw prints in waves", "Paw Prints | tassavtryck"),
    "Nonna Turbo": (2, "a chequered tablecloth", "Tablecloth | köksduk"),
    "Krokodyn": (3, "scales and teeth", "Scales | fjäll"),
    "Moonbucket": (4, "planets, rings and comets", "Galaxy | galax"),
}
# Only sold as whole sets.
EXCLUSIVE_BRANDS = {"Disco Marmot": (3, "mirror tiles and a small marmot"),
                    "Royal Pickle": (4, "gherkins with crowns")}

DECAL_TYPES = {"bar": ("bars", "styret"), "engine": ("engines", "motorn"), "suspension": ("forks", "gaffeln"),
               "exhaust": ("exhausts", "avgasröret"), "plastic": ("plastics", "kåporna"), "tires": ("tires", "däcken"),
               "wheels": ("rims", "fälgarna")}

# Helmet, goggles, gloves, jersey, pants, boots.
GEAR = {
    "Unbranded1": """
        Plain Lid / Enkla hjälmen | Plain Goggles / Enkla glasögonen | Plain Gloves / Enkla handskarna
        Plain Jersey / Enkla tröjan | Plain Pants / Enkla byxorna | Plain Boots / Enkla stövlarna""",
    "Loud Goose": """
        Honker Lid / Tuthjälmen | Goose Eyes / Gåsögonen | Webbed Gloves / Simhandskarna
        Feather Jersey / Fjädertröjan | Down Pants / Dunbyxorna | Flap Boots / Simfötterna""",
    "Third Elbow": """
        Dent Collector / Bucklesamlaren | Bug Windows / Insektsrutorna | Grip Gloves / Grepphandskarna
        Scraped Shirt / Skavda tröjan | Patch Pants / Lappbyxorna | Curb Kickers / Trottoarsparkarna""",
    "Dusty Otter": """
        Dune Lid / Dynhjälmen | Sandproof Specs / Sandtäta glasögonen | Otter Paws / Uttertassarna
        River Jersey / Flodtröjan | Belly Sliders / Magglidarna | Mud Slippers / Lertofflorna""",
    "Nonna Turbo": """
        The Colander / Durkslaget | Sunday Specs / Söndagsglasögonen | Oven Mitts / Grillvantarna
        Tablecloth Top / Dukblusen | Pasta Pants / Pastabyxorna | Kitchen Clogs / Köksträskorna""",
    "Krokodyn": """
        The Snapper / Käften | Swamp Eyes / Träskögonen | Claw Gloves / Klohandskarna
        Scale Shirt / Fjälltröjan | Tail Pants / Svansbyxorna | Bite Boots / Bitstövlarna""",
    "Moonbucket": """
        Space Bowl / Rymdskålen | Laser Eyes / Laserögonen | Zero-G Gloves / Tyngdlösa handskarna
        Nebula Jersey / Nebulosatröjan | Comet Pants / Kometbyxorna | Moon Stompers / Måntramparna""",
    "Disco Marmot": """
        Mirror Ball / Discokulan | Neon Specs / Neonglasögonen | Clap Gloves / Klapphandskarna
        Fever Shirt / Febertröjan | Glitter Pants / Glitterbyxorna | Platform Boots / Platåstövlarna""",
    "Royal Pickle": """
        Pickle Crown / Gurkkronan | Brine Goggles / Lakglasögonen | Vinegar Gloves / Ättikshandskarna
        Dill Jersey / Dilltröjan | Jar Pants / Burkbyxorna | Cork Boots / Korkstövlarna""",
}
GARMENTS = ("Helmet", "Goggles", "Gloves", "Jersey", "Pants", "Boots")

# Name (in Swedish too where it differs), id, what it is for, and brand and colours: of the whole set, of its halves, or of each garment.
GEAR_SETS = [
    ("Plain / Enkla kläderna", "plain_rider_gear_set", "start wear",
     ("Unbranded1", "oat_milk", "swimming_pool"), ("Unbranded1", "midnight_snack", "sunburn"),
     ("Unbranded1", "swimming_pool", "oat_milk"), ("Unbranded1", "sunburn", "oat_milk"),
     ("Unbranded1", "midnight_snack", "sunburn"), ("Unbranded1", "oat_milk", "swimming_pool")),
    ("Goose Works", "loud_goose_works", "fallback wear", ("Loud Goose", "oat_milk", "traffic_cone")),
    ("Elbow Works", "third_elbow_works", "fallback wear", ("Third Elbow", "old_denim", "mustard_stain")),
    ("Otter Works", "dusty_otter_works", "fallback wear", ("Dusty Otter", "wet_clay", "bubble_bath")),
    ("Nonna Works", "nonna_turbo_works", "fallback wear", ("Nonna Turbo", "barn_red", "oat_milk")),
    ("Krokodyn Works", "krokodyn_works", "wear", ("Krokodyn", "frozen_peas", "midnight_snack")),
    ("Moonbucket Works", "moonbucket_works", "wear", ("Moonbucket", "midnight_snack", "northern_lights")),
    ("Disco Fever / Discofeber", "disco_marmot_set", "wear", ("Disco Marmot", "polar_glitter", "flamingo_knee")),
    ("Pickle Parade / Gurkparaden", "royal_pickle_set", "wear", ("Royal Pickle", "pond_moss", "liquid_gold")),
    ("Auntie Clutch", "boss_zone1", "boss", ("Nonna Turbo", "plum_jam", "mustard_stain")),
    ("Sal Ferro", "boss_zone2", "boss",
     ("Third Elbow", "barn_red", "asphalt"), ("Krokodyn", "barn_red", "asphalt")),
    ("Doc Brine", "boss_zone3", "boss", ("Royal Pickle", "oat_milk", "swimming_pool")),
    ("Timber Lou", "boss_zone4", "boss",
     ("Dusty Otter", "pond_moss", "wet_clay"), ("Third Elbow", "barn_red", "pond_moss")),
    ("Captain Puddle", "boss_zone5", "boss", ("Loud Goose", "mustard_stain", "old_denim")),
    ("Lady Cinder", "boss_zone6", "boss", ("Moonbucket", "new_moon", "dragon_lipstick")),
    ("The Stranger", "boss_stranger", "boss", ("Krokodyn", "new_moon", "asphalt")),
]

# Grade, id, colour, name. Grade 0 is what every player starts with.
COLOURS = [(int(g), id, rgb, en, sv) for g, id, rgb, en, sv in pairs("""
    0 | rough_sand      | E0AE72 | Rough Sand        | Grov sand
    0 | autumn_green    | 7F8C3A | Autumn Green      | Höstgrön
    1 | asphalt         | 4B474E | Asphalt           | Asfalt
    1 | oat_milk        | F3E9D6 | Oat Milk          | Havremjölk
    1 | barn_red        | A63A2B | Barn Red          | Ladröd
    1 | old_denim       | 4D6C93 | Old Denim         | Gammal jeans
    1 | wet_clay        | 9A6244 | Wet Clay          | Blöt lera
    1 | pond_moss       | 5F7F58 | Pond Moss         | Dammossa
    1 | cardboard       | C39A6B | Cardboard         | Kartong
    1 | rainy_monday    | 8D8FA3 | Rainy Monday      | Regnig måndag
    1 | rust_bucket     | B4582B | Rust Bucket       | Rosthög
    2 | traffic_cone    | FF7A1F | Traffic Cone      | Vägkon
    2 | swimming_pool   | 0E9FA6 | Swimming Pool     | Simbassäng
    2 | mustard_stain   | E3B11C | Mustard Stain     | Senapsfläck
    2 | plum_jam        | 6B2F5C | Plum Jam          | Plommonsylt
    2 | frozen_peas     | 78B35A | Frozen Peas       | Frysta ärtor
    2 | sunburn         | F0532D | Sunburn           | Solbränna
    2 | lost_mitten     | 3F7FC4 | Lost Mitten       | Borttappad vante
    2 | peach_fuzz      | F6B08A | Peach Fuzz        | Persikoludd
    2 | tractor_green   | 2F7A45 | Tractor Green     | Traktorgrön
    3 | bubble_bath     | 8FD3E8 | Bubble Bath       | Bubbelbad
    3 | midnight_snack  | 2B2450 | Midnight Snack    | Nattmacka
    3 | flamingo_knee   | F58CA8 | Flamingo Knee     | Flamingoknä
    3 | lizard_lime     | B6E03A | Lizard Lime       | Ödlelime
    3 | thunder_grape   | 7A3FC0 | Thunder Grape     | Åskdruva
    3 | mermaid_sneeze  | 3CC9B0 | Mermaid Sneeze    | Sjöjungfrunys
    3 | hot_sauce       | D6301F | Hot Sauce         | Stark sås
    3 | lemon_thunder   | FFE14A | Lemon Thunder     | Citronåska
    4 | liquid_gold     | F2B632 | Liquid Gold       | Flytande guld
    4 | northern_lights | 2BE0A6 | Northern Lights   | Norrsken
    4 | dragon_lipstick | E0144C | Dragon Lipstick   | Drakläppstift
    4 | new_moon        | 241C2B | New Moon          | Nymåne
    4 | polar_glitter   | E9F4FF | Polar Glitter     | Polarglitter
    4 | unicorn_tea     | D79BF0 | Unicorn Tea       | Enhörningste
    4 | deep_space      | 14395B | Deep Space        | Yttre rymden""")]

ZONES = pairs("""
    Home Yard     | Hemmagården
    Copper Canyon | Kopparkanjonen
    Salt Flats    | Saltslätten
    Pine Ridge    | Tallåsen
    Rain Coast    | Regnkusten
    Ash Peak      | Asktoppen""")
BOSSES = ["Auntie Clutch", "Sal Ferro", "Doc Brine", "Timber Lou", "Captain Puddle", "Lady Cinder"]
STRANGER = "The Stranger"

LEAGUES = pairs("""
    Driveway League | Uppfartsligan
    Gravel League   | Grusligan
    Sandpit League  | Sandlådeligan
    Mudbath League  | Lerbadsligan
    Boulder League  | Stenblocksligan
    Canyon League   | Kanjonligan
    Volcano League  | Vulkanligan
    Orbit League    | Omloppsligan""")

BAGS = {
    "scrappy": "Scrappy Sack | Skrotsäcken",
    "common": "Common Kit Bag | Vanliga packväskan",
    "rare": "Rare Duffel | Sällsynta sjösäcken",
    "epic": "Epic Trunk | Episka trunken",
    "ultra": "Ultra Hoard | Ultraskatten",
    "first": "Rookie Bag | Nybörjarväskan",
    "second": "Hand-Me-Down Bag | Ärvda väskan",
    "third": "Lucky Socks Bag | Turstrumpeväskan",
    "rewarded_box": "Popcorn Bag | Popcornpåsen",
    "free_bag": "Bag of the Day | Dagens väska",
    "pit_snack": "Pit Snack | Depåfika",
    "sponsor_gift": "Sponsor's Apology | Sponsorns ursäkt",
}

# Name and description, in which {[0]} is the amount; then the menu it leads to.
GOALS = {
    "Career Wins": ("Podium Regular | Stamgäst på pallen",
                    "Finish {[0]} career races in the top {[PLACES]} | Kom i topp {[PLACES]} i {[0]} karriärlopp", "career"),
    "Versus Wins": ("Duel at Noon | Duell klockan tolv",
                    "Versus races to win: {[0]} | Dueller att vinna: {[0]}", "versus"),
    "Boxes Opened": ("Unpacking | Uppackning",
                     "Gear bags to open: {[0]} | Väskor att öppna: {[0]}", "versus"),
    "Jams Played": ("Jam Session | Jamsession",
                    "Jam races to finish: {[0]} | Kör {[0]} jamlopp", "events"),
    "Complete All Goals": ("Clean Sweep | Rent hus",
                           "Finish all other goals | Klara alla andra mål", ""),
    "Airtime": ("Frequent Flyer | Stamflygare",
                "Career: fly for {[0]} s. Only top {[PLACES]} finishes count"
                "| Karriären: flyg i {[0]} s. Bara lopp i topp {[PLACES]} räknas", "career"),
    "Wheelie": ("One Wheel Is Plenty | Ett hjul räcker",
                "Career: wheelie for {[0]} s. Only top {[PLACES]} finishes count"
                "| Karriären: kör på bakhjulet i {[0]} s. Bara lopp i topp {[PLACES]} räknas", "career"),
    "Stoppies": ("Nose to the Ground | Nosen i backen",
                 "Career: ride on the front wheel for {[0]} s. Only top {[PLACES]} finishes count"
                 "| Karriären: kör på framhjulet i {[0]} s. Bara lopp i topp {[PLACES]} räknas", "career"),
    "Backflips Done": ("Backwards Day | Baklängesdagen",
                       "Career: land {[0]} backflips. Only top {[PLACES]} finishes count"
                       "| Karriären: landa {[0]} bakåtvolter. Bara lopp i topp {[PLACES]} räknas", "career"),
    "Frontflips Done": ("Forward Thinking | Framåtanda",
                        "Career: land {[0]} frontflips. Only top {[PLACES]} finishes count"
                        "| Karriären: landa {[0]} framåtvolter. Bara lopp i topp {[PLACES]} räknas", "career"),
}

OFFERS = {
    "free_octane": "Octane on the House | Oktan på huset",
    "daily_part": "Part of the Day | Dagens del",
    "weekly_part": "Part of the Week | Veckans del",
    "mystery_part": "Mystery Part | Mystisk del",
    "fine_mystery_part": "Fancy Mystery Part | Finare mystisk del",
    "mystery_decal": "Sticker Album | Klistermärkesalbum",
    "mystery_gear": "Wardrobe Dive | Garderobsdykning",
    "mystery_colour": "Paint Roulette | Färgroulett",
    "soft_small": "Bucket of Brass | En hink mässing",
    "soft_large": "Bathtub of Brass | Ett badkar mässing",
    "hard_small": "Cup of Octane | En kopp oktan",
    "hard_large": "Can of Octane | En dunk oktan",
    "welcome": "First Wrench Kit | Första skiftnyckeln",
    "season_opener": "Season Opener | Säsongspremiär",
    "whole_bike": "The Whole Bike | Hela hojen",
    "gear_set": "{BRAND} Head to Toe | {BRAND} från topp till tå",
    "decal_set": "{BRAND} Sticker Sheet | Klistermärkesark från {BRAND}",
}
EXTRA_TEXTS = {
    "mystery_part": "One part of tier {TIER} | En del av klass {TIER}",
    "fine_mystery_part": "Tier {TIER}, rare or epic | Klass {TIER}, ej vanlig",
    "mystery_decal": "Fits tier {TIER} | För klass {TIER}",
    "whole_bike": "Eight rare parts of tier {TIER} | Åtta sällsynta delar av klass {TIER}",
}

# Terms that the game's code asks for by name.
TERMS = pairs("""
    Store/Common_Tier | <color={[COLOR]}>Common Tier {[TIER]}</color> | <color={[COLOR]}>Vanlig klass {[TIER]}</color>
    Store/Rare_Tier | <color={[COLOR]}>Rare Tier {[TIER]}</color> | <color={[COLOR]}>Sällsynt klass {[TIER]}</color>
    Store/Epic_Tier | <color={[COLOR]}>Epic Tier {[TIER]}</color> | <color={[COLOR]}>Episk klass {[TIER]}</color>
    Store/All_Tiers_Decal | Decal for every tier    | Dekal för alla klasser
    Store/Tier_Decal      | Decal for tier {[TIER]} | Dekal för klass {[TIER]}
    Store/Name_HandleBar  | {[NAME]} | {[NAME]}
    Store/Name_Engine     | {[NAME]} | {[NAME]}
    Store/Name_Ecu        | {[NAME]} | {[NAME]}
    Store/Name_Suspension | {[NAME]} | {[NAME]}
    Store/Name_Exhaust    | {[NAME]} | {[NAME]}
    Store/Name_Plastic    | {[NAME]} | {[NAME]}
    Store/Name_Tires      | {[NAME]} | {[NAME]}
    Store/Name_Wheels     | {[NAME]} | {[NAME]}""")
