#pragma once

/// The whole game, from its command line to its end. Returns what main() returns.
int RunProgram(int count, char** arguments);
