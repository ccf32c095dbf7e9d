#!/bin/sh
# Starts the compiler, by way of ccache where there is one. Build folders know only this command, so nothing is compiled
# anew because ccache came later.
if command -v ccache >/dev/null; then
    # It keeps what is compiled with precompiled headers only when told that they may be taken by their content.
    CCACHE_SLOPPINESS=pch_defines,time_macros exec ccache "$@"
fi
exec "$@"
