#!/usr/bin/env python3
"""Keeps master/serial_data/ in step with the motions in resources/figures/.

  battles.py times    after a change of a clip's length or of its event "hit": moves sounds, effects and blows along
"""
import glob, json, os, sys

HERE = os.path.dirname(os.path.dirname(os.path.abspath(__file__)))
BLOW, SHOT = 1, 3


def clips(rig):
    """Length and moment of the blow of every clip."""
    found = {}
    with open(os.path.join(HERE, "../resources/figures", rig + ".clips"), encoding="utf-8") as file:
        for words in map(str.split, file):
            if words[:1] == ["clip"]:
                clip = found[words[1]] = {"length": float(words[2]), "hit": None}
                if "like" in words:
                    clip["hit"] = found[words[words.index("like") + 1]]["hit"]
            elif words[:1] == ["event"] and words[2] == "hit":
                clip["hit"] = float(words[1])
    return found


def moved(motion, clip):
    """The motion's keys at the times of the clip as it is now. What comes at once, like a shout, stays at the beginning."""
    keys, old = motion["AnimKeyList"], motion["ClipLength"]
    blow = next((key["Time"] for key in keys for value in key["KeyValueDataList"] if value["Type"] in (BLOW, SHOT)), None)
    first, shift = (.1, clip["hit"] - blow) if blow and clip["hit"] else (old / 2, clip["length"] - old)
    return [{**key, "Time": round(key["Time"] + shift, 3) if key["Time"] > first else key["Time"]} for key in keys]


def text(record):
    """A record as these files write it: a line for a key, more when several things happen at once."""
    def key(k):
        values = [json.dumps(value, ensure_ascii=False) for value in k["KeyValueDataList"]]
        return f'    {{"Time": {k["Time"]:g}, "KeyValueDataList": [' + ("\n      " if values[1:] else "") + ",\n      ".join(values) + "]}"

    def motion(m):
        head = json.dumps({name: value for name, value in m.items() if name != "AnimKeyList"})[:-1]
        return f'  {head}, "AnimKeyList": [\n' + ",\n".join(map(key, m["AnimKeyList"])) + "]}"
    return f'{{\n"BattleUnitID": {record["BattleUnitID"]},\n"BattleAnimDataList": [\n' + ",\n".join(map(motion, record["BattleAnimDataList"])) + "]\n}\n"


def times():
    rigs = {"hero": clips("chibi"), "foe": clips("creature")}
    for path in sorted(glob.glob(os.path.join(HERE, "master/serial_data/*.json"))):
        with open(path, encoding="utf-8") as file:
            before = file.read()
        record = json.loads(before)
        for motion in record["BattleAnimDataList"]:
            clip = rigs["foe" if record["BattleUnitID"] > 10000 else "hero"][motion["ClipName"]]
            motion["AnimKeyList"] = moved(motion, clip)
            motion["ClipLength"] = clip["length"]
        if text(record) != before:
            print(os.path.basename(path))
            with open(path, "w", encoding="utf-8") as file:
                file.write(text(record))


if __name__ == "__main__":
    {"times": times}.get(sys.argv[-1], lambda: print(__doc__))()
