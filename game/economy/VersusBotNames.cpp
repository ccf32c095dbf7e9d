/*
 * Keeps a fixed list of names in one long string literal and hands it out as a vector of views.
 * The first call of names() runs Split, which cuts the text at its blanks; later calls return the
 * same vector. The views point into the literal itself, so no characters are copied and nothing
 * has to be loaded beforehand. To change the list, edit the text alone, keeping to the blanks that
 * Split relies on.
 */
#include "game/economy/VersusBotNames.h"

#include <algorithm>

namespace VersusBotNames {
namespace {

// Names are parted by exactly one blank, so a name cannot contain one; an underscore serves
// instead. The compiler joins neighbouring literals without adding anything, so a line that is
// followed by another needs its blank before the closing quote. Without it, the end of the first
// line and the start of the second would become the single name "xHamsterxshaky_moose". Two blanks
// in a row, or one at the very start, would yield an empty name. Nothing looks for duplicates: a
// name written twice is in the list twice. Being constexpr, the text is ready before any code
// runs.
constexpr std::string_view text =
    "Uffe33 RevBaron flyingtage Ozz404 Wiz33 HelmetCaptain pelle_badger Burrito_Jump xHamsterx "
    "shaky_moose BaldPiston LobsterBaron FalconMX Tex250 Gunna_skid sleepyjinx turbosid sleepy_pickle "
    "xMudx RolfTheWhoop SlideGranny CrashGranny BossRaccoon DriftnBrake Elbow_Scrub WheelieDad xPicklex "
    "HasseTheRocket turbomanu MajorPotato MrGoose panda22 GravelMX bald_ferret RaccoonMom cosmicmanu "
    "lazyrik ThrottleKing mox_dirt SixtenTheGoggle TazTheThunder TigTheBerm HamsterDad DirtKing WhoopMX "
    "zap_elbow SwiftWolf Lasse_whip MegaHamster muffin97 Falcon_Drift turbotaz TheLlama badger423 "
    "DriftnRev TheFork frozen_elbow golden_penguin fuzzylex Rik_jump Sixten42 fuzzytage GoggleKing "
    "Diesel_Brake juha_nitro sixten_walrus OtterMX GooseMX WhipBaron TurboBanana angrytage TurnipMajor "
    "MuddyRocket RikTheDirt kip_ferret DocFerret ScrubQueen xPistonx GrumpyWheelie VidarTheWolf "
    "RoostnWhip Uffe303 Dutch42 turbodutch noisyzed SlidenFlip CrashnFlip DriftnFlip MrPanda cactus72 "
    "mox_turnip cheekynik JuhaTheHamster walrus592 Knox99 KingDonut biscuit974 Jax808 llama811 xBermx "
    "falcon334 cosmic_hamster CrashnRoost clutch301 goldensixten Pelle_crash CaptainLlama MegaWolf "
    "SparksMX CaptainTaco Gunna101 WizTheDonut TheMud RacerMX thunder45 PetrolMom BananaMX BumpyDonut "
    "goldenknox AngrySpoke Zed21 loud_piston ChefSprocket Goggle_Rev WhipnDrift Nitro_Crash MooseMX "
    "rocky_fork xThrottlex Vix99 TacoMX gravel725 BiscuitMX MrBiscuit Hasse_flip FalconMajor bez_walrus "
    "TigThePickle Ozz_whip CometQueen MadSprocket MajorWaffle Ghost_Whip Tex_shift Wiz303 ShiftBoss "
    "PickleBaron ScrubnRev luckyzap xPotatox Goose_Flip TheMuffin LlamaMom Clutch_Slide MrGecko "
    "wobbly_banana SlidenJump ShiftKing xCometx BumpyHamster RevnDrift frits_spoke fork227 juha_elbow "
    "DriftnCrash angry_rider Frits_scrub BrakenCrash OtterDoc ElectricPotato Tig_shift Pelle70 MrGasket "
    "sneakyyaz LasseTheBurrito flyingtex Tig_jump JumpnRoost Noodle_Scrub JumpUncle Ozz_skid WhipnCrash "
    "hungrylasse pip_ferret MrDonut Yeti_Whip Kip250 ShiftUncle xPandax thunder944 Lasse450 FalconMom "
    "Dez21 potato670 TheClutch rex_chain TinyPotato ScrubnJump RevMom pickle862 BrakeChef JumpnCrash "
    "FizzTheMoose throttle495 TexTheNoodle NikTheFalcon KidWolf MrFork CrashUncle Nik_shift JumpnFlip "
    "Jax42 SlidenShift wolf918 Pip70 FlipnDrift RevCaptain GazThePickle LlamaMajor ThrottleGranny "
    "VeeTheFerret Rox21 dustyjuha GasketKing xDonutx jumpykip ferret52 Boot_Skid whoop384 Mox99 ClutchMX "
    "TheBiscuit Petrol_Drift Tex_drift MrBurrito FlyingGoggle MoxThePetrol DocBoot WalrusDad goldennisse "
    "RoxTheWolf swiftzed yaz_waffle FlyingWolf HappyComet RikTheHelmet chuck_turnip SlideDad SprocketMX "
    "SleepyPickle RacerMajor wild_falcon TheGecko cactus426 FlipBro Yeti_Drift xSpokex Taz_scrub "
    "DutchTheNoodle loud_rocket badger617 NitroKing xYetix DirtMX bouncy_lobster TheFalcon FuzzyOtter "
    "ShakyRocket CrashnRev xTurnipx Dez22 ElbowMX TinyWhoop cheeky_ghost sid_wheelie Pip101 xPenguinx "
    "Nik747 MadWolf BroWheelie WildRocket lasse_whoop Moe101 taco535 RustyElbow Mox7 Jax_jump RevnJump "
    "gasket680 bald_moose Juha_crash BrakenScrub Nitro_Brake BossYeti Taz_brake cosmic_piston tex_gravel "
    "Jinx11 brokenhasse MrWalrus Comet_Slide Banana_Jump NitroMX MrRocket VidarTheWaffle Pelle21 "
    "KnoxTheMud chain672 BootMX NoodleMX LobsterMX TurnipKid Hasse_whip TheWhoop Sprocket_Drift spoke117 "
    "Dutch101 VidarTheYeti BroYeti xBiscuitx SlidenCrash DriftBaron Tex303 PetrolMX Gravel_Drift "
    "Cactus_Skid TheNoodle jumpy_thunder fuzzytex LobsterUncle Yaz_crash frozenrox jax_clutch silentrex "
    "Juha22 RockyBadger Boot_Roost Rik_shift BezTheSparks GrannyPiston Fizz_jump Fizz_brake Benno33 "
    "Falcon_Rev Rolf101 Lex42 kip_wheelie greasy_banana SaltyPiston spicydutch Spoke_Jump Rolf_shift "
    "Yaz404 rolf_comet Hasse500 DriftnSlide xRaccoonx MrWheelie JaxTheYeti MrMuffin ZiggyTheElbow "
    "YazTheBadger FlipDoc ShiftDoc TazTheHelmet grumpyzap xTacox SparksDoc CrashnJump rox_sparks "
    "SleepySparks ElectricBerm DadBerm RoostUncle Pip_whip FlipCaptain yaz_nitro BaronBoot Banana_Shift "
    "ElbowKing Yaz_skid throttle422 ThePiston stormy_taco Gecko_Brake Dutch13 GeckoCaptain Pip_skid "
    "MadSpoke DonutMX xNoodlex JumpBro elbow589 Taz404 Taz_whip sid_gravel CrashCaptain dez_gravel "
    "xRocketx greasy_helmet LobsterCaptain DadPiston Mox87 angry_rocket WhipMajor HasseTheBoot "
    "stormy_goggle jinx_throttle pelle_gecko Goose_Scrub flying_ghost SlideCaptain rolf_cactus "
    "TageThePetrol moe_penguin TigTheBoot TageTheMuffin FlipnSlide CaptainGoggle Zap_rev ScrubnWhip "
    "Llama_Flip MrSprocket xForkx BrakeGranny OzzTheFerret ShakyMoose SkidUncle MrRaccoon SkidnCrash "
    "noisy_burrito DriftQueen BrakeCaptain lazymoe tig_mud Donut_Whip Rocket_Scrub PenguinGranny "
    "DocThrottle GasketQueen SlidenBrake MomPanda Gaz_flip WhipUncle TheGoggle Pelle_jump MrSparks "
    "Uffe450 DadWolf Raccoon_Scrub WaffleQueen spicy_otter JaxTheFork RoostMom FuzzyLlama MrGhost "
    "TheOtter lazychuck MoxThePiston MomOtter Rolf_roost SkidnRev xMuffinx GeckoMX hungryvix UncleMuffin "
    "Falcon_Flip MajorPenguin wild_turnip RustyBiscuit RoostQueen TheCactus potato682 Zed33 MuffinMX "
    "JumpQueen RevMajor cosmicuffe Throttle_Slide Rik64 QueenTurnip lucky_pickle greasymox MuffinBaron "
    "GhostMX Nik22 MrBerm Vee33 ForkMX RevnSkid SkidnJump RaccoonDad xGasketx BermMajor MegaGoose "
    "Mud_Flip BouncyMud Walrus_Scrub BaronNitro ElbowMom Dez7 xSparksx spoke281 PistonDoc WolfMX "
    "BurritoQueen TheWaffle Chain_Roost BennoTheNitro ZedTheWheelie ferret741 chain103 kip_diesel "
    "Fizz_crash QueenSprocket TheBurrito Ozz_slide BossLlama Nisse42 Fizz303 mud625 PelleThePotato "
    "HungryElbow bumpygaz Frits404 MomFerret BaronGoggle CosmicFork boot308 zap_burrito goldenjinx "
    "hamster913 TheWolf RikTheBiscuit sneakylasse xGogglex CaptainKnee DieselMX Ferret_Skid Racer_Jump "
    "Manu_crash cosmic_burrito ShiftnRev ForkUncle MrGravel ShiftnRoost ZapTheDonut nitro596 Llama_Slide "
    "Uffe_shift Uffe808 MrGoggle FalconBoss yaz_knee FlipGranny grumpy_racer xGeckox lobster820 "
    "ScrubnDrift NoisyNitro boot861 ClutchKing TheFerret banana595 CaptainNitro WheelieMX CheekyFalcon "
    "brokensixten pickle814 MomClutch bouncyvidar UffeTheMoose swiftrik sleepyozz knee168 rocket956 "
    "MrWaffle xKneex iron_piston dusty_gravel TheDonut MrTaco Tage_jump CrazyRider Jinx_drift ozz_helmet "
    "Hasse_shift ThrottleMX TheRider hasse_potato MoeTheCactus Jinx_flip CosmicComet QueenDirt rockygaz "
    "Pelle13 RoostBaron petrol258 juha_cactus RoostDoc DadSpoke Uffe_slide RaccoonMX ghost261 Hasse_scrub "
    "xLlamax RiderKing Rolf_scrub Hamster_Flip Rider_Scrub NoodleKid Vee22 RockyBerm WolfDad DadYeti "
    "BrakenDrift KnoxTheFalcon Goose_Jump rustytaz RaccoonGranny TheNitro wobblybenno JaxTheKnee "
    "BossClutch xWhoopx MrRacer DriftnJump frits_noodle TheWheelie ShiftBro Vidar_flip HasseTheBadger "
    "DocGasket wobblyzap PickleMajor rider456 Pelle_roost BezTheWhoop Walrus_Drift flying_donut TheGravel "
    "ChainBaron KidOtter otter315 TheElbow hamster474 CaptainBadger QueenYeti UncleYeti JumpnDrift "
    "QueenLlama KidFork TheLobster Sid_shift RevQueen Dutch747 Rik101 piston111 dizzyzap spicyzed "
    "greasyhasse CometMX Tex7 sneakyfrits Kip101 GrannyHamster ScrubBoss DocPanda RevnWhip CheekyPickle "
    "RoostKid gunna_knee rox_donut flying_nitro LexTheLlama MrElbow TheThrottle fork220 Tex99 GoggleKid "
    "Fizz_flip UncleSprocket dez_penguin yaz_gasket Goggle_Whip DadMoose SpokeQueen Benno87 Racer_Drift "
    "Taz22 xGravelx KingTurnip SilentDonut sixten_panda rider502 VixTheLobster RacerDad manu_yeti Rex77 "
    "xHelmetx DriftnSkid CrashMajor SandyGasket JumpMajor QueenWalrus penguin657 RacerBoss Sprocket_Flip "
    "gravel32 SpokeDoc Moe250 NikTheBerm CaptainRider turbolex CometBro PistonMajor MrHamster RiderBoss "
    "JumpnJump NoisyFerret dusty_walrus GrumpyMuffin wildnik KingPickle Sparks_Rev xRacerx saltynisse "
    "TacoMom cactus871 Dez99 BroTaco ChuckTheDirt ShiftCaptain SneakyHamster IronGasket sandy_clutch "
    "DocWaffle MrPotato ChainDoc Rox42 manu_sprocket VeeTheBerm xLobsterx SwiftComet potato297 "
    "flying_noodle CaptainWolf MrHelmet MrOtter DizzyWalrus swift_piston Lex70 WhipnShift silent_sprocket "
    "GoggleMajor bez_waffle Llama_Jump RoxTheChain salty_berm RevnSlide SlideDoc FlipBaron boot196 "
    "megagunna xSprocketx WildTurnip JuhaTheSpoke Juha77 ziggy_dirt FlipnSkid saltywiz BumpyFalcon "
    "rik_whoop muddy_racer PenguinDoc Jinx_crash xFalconx sleepy_diesel ShiftnFlip Lasse_shift sneakyvee "
    "BadgerKid gaz_llama PipTheBerm QueenWheelie RiderMX rider50 Yngve_flip dutch_waffle fuzzyvix Dutch22 "
    "WhipnSlide Vidar101 cheeky_ferret Lasse101 goose80 ironzap biscuit976 loud_muffin GoggleMX rox_comet "
    "Mox_shift PickleChef Manu747 KnoxTheRocket DocYeti FlipnFlip otter537 ChefWolf loud_petrol PotatoDoc "
    "Zed_crash UncleClutch WhipnBrake lobster738 RustyPanda MrTurnip xBananax SleepyThrottle BossDiesel "
    "Cactus_Jump JumpyYeti cosmic_banana MomPetrol ScrubChef DriftnDrift GazTheRaccoon lucky_yeti "
    "MoeTheGoggle Llama_Skid cheekytig electric_clutch lucky_cactus KidThrottle baldjuha DutchTheGoose "
    "Yeti_Shift Moe_shift madkalle Rocket_Brake berm151 HelmetMX WhipnRoost GrannyWolf yaz_biscuit "
    "pip_piston SkidBoss Yeti_Crash MrDiesel Manu_scrub Fizz_skid sleepy_clutch ShiftGranny CometUncle "
    "ChainMX vix_muffin Nik404 RevnCrash DizzyDirt SkidMajor WalrusMajor GrannyPenguin Kip33 xWalrusx "
    "lucky_gravel PotatoCaptain piston310 vidar_gravel walrus465 xBootx taco606 silent_berm CrazyBiscuit "
    "CaptainMud RikTheWaffle TageTheSprocket MadRocket BossWhoop FerretMX WhipDoc ChefGoggle ScrubnSkid "
    "tinytex spicymox MrFalcon DadWheelie ChainBro Rox13 TheGhost WalrusMX salty_thunder TheMoose "
    "taz_biscuit LlamaMX QueenCactus ShiftnWhip YazTheThrottle BadgerBro baldsid PelleTheBanana "
    "Whoop_Flip SlideChef lucky_wheelie fuzzy_donut SidTheMud Donut_Scrub TheChain ScrubnFlip Mud_Drift "
    "BaldBanana banana420 WalrusMom DezTheBurrito Wheelie_Brake MajorOtter MrSpoke brokenwiz FlipMajor "
    "QueenPotato TheSparks TheBanana JumpKid MrBoot donut96 FuzzyMud grumpy_goose ManuTheClutch TheComet "
    "SkidnSlide Rox_jump FlipnWhip Wiz_rev tage_noodle tiny_muffin shakyzed VeeTheSprocket ZiggyTheWaffle "
    "Juha_skid ShiftMom xChainx MrPiston KnoxTheClutch RoostnRev TheWalrus Taz13 RevnScrub RacerKing "
    "UncleMud ThePickle ThePenguin taz_burrito FerretQueen NikTheGoggle xWolfx MrDirt frits_waffle "
    "VidarTheThunder KingTaco SaltySparks banana43 OtterGranny TheDirt Vee99 saltygunna Knox_whip MrRider "
    "BurritoMX MomRocket ForkQueen BezTheHelmet MrThrottle Ghost_Roost BossPetrol Rox70 ChefKnee WildTaco "
    "UncleMoose SilentBiscuit";

// Cuts the text from front to back and keeps its order. With "Uffe33 RevBaron", the first pass
// finds the blank at 6, stores "Uffe33" and drops 7 characters. The second pass finds no blank,
// stores all 8 characters of "RevBaron" and drops them, which leaves nothing and ends the loop.
std::vector<std::string_view> Split() {
    // Holds only a pointer and a length for each name. When the vector grows, these pairs move but
    // the characters stay where they are, so views that were copied out earlier remain valid.
    std::vector<std::string_view> words;
    // The part that is not yet cut; it is a view of its own, so shortening it leaves the text
    // alone. The check comes before the first pass, so an empty text gives an empty list instead
    // of one empty name. Each pass drops at least one character, even when the word before the
    // blank is empty, so the loop comes to an end.
    for (std::string_view rest = text; !rest.empty();) {
        // After the last blank, find returns npos, and substr cuts that down to what is left, so
        // the last name needs no case of its own and no blank behind it.
        words.push_back(rest.substr(0, rest.find(' ')));
        // Drops the name just stored and the blank behind it, so it must follow push_back. The
        // last name has no such blank: for "SilentBiscuit" this would be 14 characters where only
        // 13 are left, and remove_prefix beyond the end is undefined. The minimum prevents that,
        // and also lets a text that ends in a blank finish without an extra empty name.
        rest.remove_prefix(std::min(words.back().size() + 1, rest.size()));
    }
    // The views refer to the literal and not to anything local, so they outlast this function.
    return words;
}

}  // namespace

// The reference stays good until the program shuts down, so callers need no copy of the list. An
// index stands for the same name only as long as the text is unchanged: a name inserted in the
// middle shifts all that follow. The views do not end in a null character, so data() must not be
// used as a C string; for the first name it would run on through the entire text. Use the size, or
// make a std::string of it.
const std::vector<std::string_view>& names() {
    // Split runs when this line is first reached, and only once, even if several threads arrive
    // together; the others wait until the list is complete. As it is built on demand, the
    // initialisers of other globals may call this function too, whatever order they run in. It is
    // const, so concurrent readers need no lock.
    static const std::vector<std::string_view> all = Split();
    return all;
}

}  // namespace VersusBotNames
