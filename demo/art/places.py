#!/usr/bin/env python3
"""Looks after the pictures of places. "times" and "sheet" need librsvg2-bin.

  places.py parts    after a change in resources/images/bg/: copies what the pictures below assets/ use of parts.svg
                     into their <defs id="parts"> (librsvg loads parts from the same folder only), and puts the
                     six areas with their attractions together as scenario backgrounds;
                     after a change in resources/figures/: draws everybody anew who stands in a picture with data-cast="…",
                     whose words are those of pose.py there
  places.py times    processor milliseconds of rsvg-convert for every full-screen picture, slowest first
  places.py sheet    draws places.png
"""
import os, re, resource, subprocess, sys, tempfile

HERE = os.path.dirname(os.path.dirname(os.path.abspath(__file__)))
BG = os.path.join(HERE, "../resources/images/bg")
ASSETS = os.path.join(HERE, "assets")
AREAS = 201, 301, 401, 501, 601, 701


def read(path):
    with open(path, encoding="utf-8") as file:
        return file.read()


def write(path, text):
    if not os.path.exists(path) or read(path) != text:
        with open(path, "w", encoding="utf-8") as file:
            file.write(text)


def drawings(top):
    return [os.path.join(folder, name) for folder, _, names in sorted(os.walk(top))
            for name in sorted(names) if name.endswith(".svg")]


# ---- Shared drawings

def own_parts():
    """Every part of parts.svg by its id; each stands on a line of its own."""
    return {found[1]: line for line in read(os.path.join(BG, "parts.svg")).splitlines()
            if (found := re.match(r'<\w+ id="(\w+)"', line))}


def with_parts(text, parts, name=""):
    """The picture with a fresh copy of the parts that it uses. With a file name all its references carry that name,
    so that its neighbours can use pieces of it."""
    text = re.sub(r'<defs id="parts">.*?</defs>\n', "", text.replace(name + "#", "#"), flags=re.S)
    local = set(re.findall(r' id="(\w+)"', text))
    queue = [part for part in re.findall(r'(?:parts\.svg)?#(\w+)', text) if part not in local]
    wanted = set()
    while queue:
        part = queue.pop()
        if part in parts and part not in wanted:
            wanted.add(part)
            queue += re.findall(r'parts\.svg#(\w+)', parts[part])
    if wanted:
        block = "\n".join(line for part, line in parts.items() if part in wanted)
        text = re.sub(r"(<svg[^>]*>\n)", lambda head: f'{head[1]}<defs id="parts">\n{block}\n</defs>\n', text, count=1)
    text = text.replace("parts.svg#", "#")
    return re.sub(r'(?<=xlink:href=")#|(?<=url\()#', name + "#", text)


def inside(path, tag):
    """What a picture draws, its ids made unique by the tag."""
    text = re.sub(r'<defs id="parts">.*?</defs>\n|<!--.*?-->\n?|<svg[^>]*>\n|</svg>\n', "", read(path), flags=re.S)
    text = re.sub(r'(?<=[("])' + os.path.basename(path) + "#", "#", text)
    for name in set(re.findall(r' id="(\w+)"', text)):
        text = re.sub(rf'(?<= id="){name}(?=")|(?<=(?:"|\()#){name}(?=["\)])', tag + name, text)
    return text


def area_view(area, parts):
    """An area by day with its attractions as one picture. Its night uses the groups of this one."""
    park = os.path.join(ASSETS, "Images/Park")
    rides = ""
    for tag, path, x, y, width in (("a", f"MainAttraction/{area}_1.svg", 400, 166, 640),
                                   ("b", f"TimeAttractionA/{area}.svg", 112, 370, 300),
                                   ("c", f"TimeAttractionB/{area}.svg", 1028, 370, 300)):
        path = os.path.join(park, path)
        box = re.search(r'viewBox="(\S+) (\S+) (\S+) ', read(path).split(">")[0])
        left, top, size = map(float, box.groups()) if box else (0, 0, width)
        rides += (f'<g transform="translate({x - left * width / size:g} {y - top * width / size:g}) scale({width / size:.4g})">\n'
                  f'{inside(path, tag)}</g>\n')
    name = f"AdvBg{area}_01.svg"
    scene = inside(os.path.join(BG, f"area{area}.svg"), "")
    # people read the sign aloud: in front of the attractions it stands above their words
    sign = re.search(r'<g id="sign" transform="[^"]*">(.*</g>)\n', scene)
    scene = re.sub(r'<use [^>]*#pool"[^>]*/> <use [^>]*#sign"/>\n', "", scene.replace(sign[0], ""))
    if 'id="story"' in scene:
        scene += '<use xlink:href="#story"/>\n'
    return with_parts('<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" width="1440" height="960">\n'
                      f'<!-- Area {area} with its attractions; made by places.py -->\n{scene}<g id="rides">\n{rides}</g>\n'
                      f'<g id="sign" transform="translate(226 660) scale(1.1)">{sign[1]}\n</svg>\n', parts, name)


def area_night(area):
    text = read(os.path.join(BG, f"area{area}_night.svg")).replace(f"area{area}.svg", f"AdvBg{area}_01.svg")
    story = f'<use xlink:href="AdvBg{area}_01.svg#story"/>\n' if 'id="story"' in read(os.path.join(BG, f"area{area}.svg")) else ""
    return text.replace("</svg>", f'{story}<use xlink:href="AdvBg{area}_01.svg#rides"/>\n'
                                  '<rect width="1440" height="960" fill="#1b0f78" fill-opacity=".12"/>\n'
                                  f'<use xlink:href="AdvBg{area}_01.svg#sign"/>\n</svg>')


def refresh():
    parts = own_parts()
    for path in drawings(BG) + drawings(ASSETS):
        text = read(path)
        if "data-cast=" in text:
            write(path, with_cast(text))
    for path in drawings(ASSETS):
        text = read(path)
        if ("parts.svg#" in text or '<defs id="parts">' in text) and "made by places.py" not in text:
            name = os.path.basename(path)
            write(path, with_parts(text, parts, name if name + "#" in text else ""))
    for area in AREAS:
        write(os.path.join(ASSETS, f"Images/Adv/Bg/AdvBg{area}_01.svg"), area_view(area, parts))
        write(os.path.join(ASSETS, f"Images/Adv/Bg/AdvBg{area}_02.svg"), area_night(area))


# ---- People

def with_cast(text):
    """The picture with its people as figures/ draws them now."""
    count = 0

    def figure(found):
        nonlocal count
        count += 1
        with tempfile.TemporaryDirectory() as folder:
            path = os.path.join(folder, "figure.svg")
            hero, moment, *rest = found[2].split()
            subprocess.run([sys.executable, "-B", os.path.join(HERE, "art/pose.py"), hero, moment, path, *rest], check=True)
            drawn = inside(path, f"cast{count}")
        # a single shape with "opacity" costs a layer of its own
        drawn = re.sub(r'(<(?:path|ellipse|circle|rect)\b[^>]*?) opacity="([^"]+)"', r'\1 fill-opacity="\2" stroke-opacity="\2"', drawn)
        return f"{found[1]}{drawn.strip()}{found[3]}"

    return re.sub(r'(<g data-cast="([^"]+)"[^>]*>\n).*?(\n</g><!-- cast -->)', figure, text, flags=re.S)


# ---- Times and the contact sheet

def draw(path, out):
    subprocess.run(["rsvg-convert", path, "-o", out], check=True)


def times():
    found = []
    with tempfile.TemporaryDirectory() as folder:
        for path in drawings(BG) + drawings(ASSETS):
            if 'width="1440" height="960"' in read(path)[:200]:
                spent = []
                for _ in range(5):
                    before = resource.getrusage(resource.RUSAGE_CHILDREN)
                    draw(path, os.path.join(folder, "out.png"))
                    after = resource.getrusage(resource.RUSAGE_CHILDREN)
                    spent.append(1000 * (after.ru_utime + after.ru_stime - before.ru_utime - before.ru_stime))
                found.append((min(spent), os.path.relpath(path, HERE)))
    for spent, path in sorted(found, reverse=True):
        print(f"{spent:6.0f}  {path}")


def sheet():
    """All places as a player meets them, 5 in a row."""
    def bg(*names): return [[(f"{BG}/{name}.svg", 0, 0, 1440, 960)] for name in names]
    def asset(*names): return [[(f"{ASSETS}/Images/{name}.svg", 0, 0, 1440, 960)] for name in names]
    def area(number, night):
        park = f"{ASSETS}/Images/Park"
        return [(f"{BG}/area{number}{'_night' if night else ''}.svg", 0, 0, 1440, 960),
                (f"{park}/MainAttraction/{number}_{2 if night else 1}.svg", 400, 166, 640, 480),
                (f"{park}/TimeAttractionA/{number}.svg", 112, 370, 300, 300),
                (f"{park}/TimeAttractionB/{number}.svg", 1028, 370, 300, 300)]
    def wheel(night):
        parts = [(f"{BG}/ferris{'_night' if night else ''}.svg", 0, 0, 1440, 960)]
        parts += [(f"{BG}/ferris_{name}.svg", 320, 140, 800, 800) for name in ["stand", "wheel"] + ["lights"] * night]
        places = [(0, -367), (184, -318), (318, -184), (367, 0), (318, 184), (184, 318), (0, 367), (-184, 318),
                  (-318, 184), (-367, 0), (-318, -184), (-184, -318)]
        return parts + [(f"{ASSETS}/Images/Park/FerrisWheel/FerrisWheelGondora{2 + i % 7}.svg", 720 + x - 52, 540 + y - 8, 104, 124)
                        for i, (x, y) in enumerate(places)]
    def login(card): return [(f"{BG}/login.svg", 0, 0, 1440, 960), (f"{BG}/{card}.svg", 520, 190, 880, 620)]

    shown = bg("title", "map", "map_night", "park", "room")
    shown += [area(number, night) for night in (0, 1) for number in AREAS]
    shown += [wheel(0), wheel(1)] + bg("scout")
    shown += asset(*(f"Battle/Bg/BattleBg{number}" for number in (10201, 20101, 30101, 40101, 50101)))
    shown += asset(*(f"Adv/Bg/AdvBg{name}" for name in ("001_01", "001_02", "002_01", "002_02", "003_01", "003_02", "004_01", "004_02",
                                                        "005_01", "005_02", "006_01", "007_01", "008_01", "010_01", "011_01")))
    shown += asset(*(f"Adv/Still/AdvStill010{number}" for number in range(5)))
    shown += [login("login_card"), login("login_card_beginner")]
    shown += bg("loading1", "loading2", "loading3", "loading_team2", "loading_team5")
    shown += asset("Event/Park/EventAreaBg4001", "Event/Park/EventAreaBg4001Night", "Event/Battle/EventBattleBg3001",
                   "Battle/SelectBg/BattleSelectBg0001", "Battle/SelectBg/BattleSelectBg0002")
    width, height, gap = 480, 320, 8
    rows = -(-len(shown) // 5)
    with tempfile.TemporaryDirectory() as folder:
        images, made = [], {}
        for number, layers in enumerate(shown):
            left, top = gap + number % 5 * (width + gap), gap + number // 5 * (height + gap)
            for path, x, y, w, h in layers:
                if path not in made:
                    made[path] = f"{len(made)}.png"
                    draw(path, os.path.join(folder, made[path]))
                images.append(f'<image xlink:href="{made[path]}" x="{left + x / 3:.1f}" y="{top + y / 3:.1f}" width="{w / 3:.1f}" height="{h / 3:.1f}"/>')
        page = os.path.join(folder, "sheet.svg")
        write(page, f'<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" width="{5 * (width + gap) + gap}" '
                    f'height="{rows * (height + gap) + gap}"><rect width="100%" height="100%" fill="#fff"/>{"".join(images)}</svg>')
        draw(page, os.path.join(HERE, "places.png"))


if __name__ == "__main__":
    {"parts": refresh, "times": times, "sheet": sheet}.get(sys.argv[-1], lambda: print(__doc__))()
