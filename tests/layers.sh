#!/bin/bash
# Arrows point one way: features → frame → engine, and a battle's screens → its simulation. Names every include that
# points the other way.
set -u
frame='engine|app|net|ui|assetfw|assets|home/shell|home/web'

wrong=$(
  grep -rnE '^#include "' src/engine | grep -vE '"engine/'
  grep -rnE '^#include "' src/{app,net,ui,assetfw,assets,home/shell,home/web} --exclude-dir=start | grep -P "\"(app/start/|(?!($frame)/))\w.*\""
  grep -rnE '^#include "(battle/screens|home)/' src/battle/sim
)
echo "$wrong"
[ -z "$wrong" ]
