// Rigs: reading them, and their pose at a moment of a clip.
#include <algorithm>
#include <cmath>
#include <numbers>
#include <set>
#include "engine/motion/figure_body.h"

namespace engine {
int Rig::FindBone(std::string_view n) const {
  for (std::size_t i = 0; i < bones.size(); ++i)
    if (bones[i].name == n) return int(i);
  return -1;
}

int Rig::FindSlot(std::string_view n) const {
  for (std::size_t i = 0; i < slots.size(); ++i)
    if (slots[i].name == n) return int(i);
  return -1;
}

int Rig::Look(const std::string& word) {
  for (std::size_t i = 0; i < looks.size(); ++i)
    if (looks[i] == word) return int(i);
  looks.push_back(word);
  return int(looks.size()) - 1;
}

std::string Rig::GroupOf(const Slot& slot, std::string_view style, std::string_view look) const {
  if (style == "none" || look == "none") return {};
  const bool line = slot.name.ends_with("_line");  // the ink below both halves of a limb
  const std::string base = line ? slot.name.substr(0, slot.name.size() - 5) : slot.name, s(style), l(look),
                    end = line ? "_line" : "";
  auto fits = [&](const std::string& id) { return groups.contains(id); };
  if (!s.empty() && !l.empty() && fits(base + "-" + s + "-" + l + end)) return base + "-" + s + "-" + l + end;
  if (!s.empty() && fits(base + "-" + s + end)) return base + "-" + s + end;
  if (!l.empty() && fits(base + "-" + l + end)) return base + "-" + l + end;
  return fits(base + end) ? base + end : std::string();
}

// ---- reading --------------------------------------------------------------------------------------------------------
namespace {
// What stands in quotes or brackets after each `before`: ids, or references to them.
void Collect(std::string_view text, std::string_view before, std::set<std::string>& into) {
  for (std::size_t at = 0; (at = text.find(before, at)) != text.npos;) {
    at += before.size();
    into.emplace(text.substr(at, std::min(text.size(), text.find_first_of("\")", at)) - at));
  }
}

// Every top-level group begins a line; what follows up to the next one belongs to it.
void ReadDrawing(std::string_view text, Rig& rig) {
  constexpr std::string_view begin = "\n<g id=\"";
  std::size_t at = text.find(begin);
  rig.head = text.substr(0, at);
  std::map<std::string, std::string> home;  // id → the group that it stands in
  while (at != text.npos) {
    std::size_t next = text.find(begin, at + 1), id = at + begin.size();
    std::string_view group = text.substr(at, std::min(text.size(), next) - at);
    if (next == text.npos && group.find("</svg>") != group.npos) group = group.substr(0, group.rfind("</svg>"));
    std::string name(text.substr(id, text.find('"', id) - id));
    std::set<std::string> inside;
    Collect(group, " id=\"", inside);
    for (auto& i : inside) home.emplace(i, name);
    rig.groups[name].text = group;
    at = next;
  }
  for (auto& [name, group] : rig.groups) {
    std::set<std::string> used, homes;
    Collect(group.text, "href=\"#", used);
    Collect(group.text, "url(#", used);
    for (auto& u : used)
      if (auto h = home.find(u); h != home.end() && h->second != name) homes.insert(h->second);
    group.needs.assign(homes.begin(), homes.end());
  }
}
}  // namespace

void Rig::ReadSlot(const WordFile& text, const WordLine& line) {
  Slot slot;
  slot.name = line.At(1);
  slot.bone = FindBone(line.At(2));
  slot.style = slot.name.ends_with("_line") ? slot.name.substr(0, slot.name.size() - 5) : slot.name;
  for (std::size_t i = 3; i < line.words.size(); ++i)
    if (line.words[i].starts_with("by="))
      slot.style = line.words[i].substr(3);
    else
      slot.look = Look(line.words[i]);
  if (slot.bone < 0) {
    text.Wrong(line, "no bone \"" + line.At(2) + "\"");
    return;
  }
  slot.shows = {slot.look};
  slots.push_back(std::move(slot));
}

bool Rig::ReadSkeleton(const WordFile& text) {
  for (auto& line : text.lines) {
    const std::string& word = line.At(0);
    if (word == "skeleton") {
      size = {line.Number(2), line.Number(3)};
      ground = {line.Number(4), line.Number(5)};
      if (line.At(6).starts_with("unit=")) ReadNumber(line.At(6).substr(5), unit);
      if (unit <= 0 || size.x <= 0 || size.y <= 0) {
        text.Wrong(line, "sizes must be above 0");
        return false;
      }
    } else if (word == "bone") {
      const int parent = FindBone(line.At(2));
      if (parent < 0 && line.At(2) != "-") text.Wrong(line, "no earlier bone \"" + line.At(2) + "\"");
      bones.push_back({line.At(1), parent, {line.Number(3), line.Number(4)}});
    } else if (word == "joint") {
      const int bone = FindBone(line.At(1));
      const auto is = line.At(2).find('=');
      if (bone < 0 || is == std::string::npos)
        text.Wrong(line, "a joint needs a bone and word=style");
      else
        joints.push_back({bone, line.At(2).substr(0, is), line.At(2).substr(is + 1), {line.Number(3), line.Number(4)}});
    } else if (word == "slot") {
      ReadSlot(text, line);
    } else
      text.Wrong(line, "\"" + word + "\" means nothing here");
  }
  return true;
}

void Rig::Connect(Track& track, const std::string& file, const std::string& clip) {
  const bool onSlot =
      track.property == Property::Show || track.property == Property::Opacity || track.property == Property::Tint;
  track.part = onSlot ? FindSlot(track.target) : FindBone(track.target);
  if (track.part < 0 || track.property == Property::Field || track.property == Property::Fill ||
      track.property == Property::Active || track.property == Property::Sprite)
    Log::Error(file + ": clip " + clip + " moves \"" + track.target + "\", which is not there");
  if (track.property == Property::Show)
    for (auto& key : track.keys) {
      const int look = Look(track.words[std::size_t(key.value)]);
      key.value = float(look);
      if (track.part < 0) continue;
      auto& shows = slots[std::size_t(track.part)].shows;
      if (std::find(shows.begin(), shows.end(), look) == shows.end()) shows.push_back(look);
    }
}

bool Rig::Load(const std::string& file) {
  WordFile text("figures/" + file + ".skel", ReadShipped("figures/" + file + ".skel"));
  if (text.lines.empty()) return false;
  name = file;
  looks = {""};
  if (!ReadSkeleton(text)) return false;
  ReadDrawing(ReadShipped("figures/" + file + ".svg"), *this);
  WordFile motions("figures/" + file + ".clips", ReadShipped("figures/" + file + ".clips"));
  clips.Read(motions);
  controller = new ControllerData;
  controller->name = file;
  controller->mix = .08f;
  controller->ofFigure = true;
  // For animators that change states; the rig keeps them.
  controller->ownClips = std::shared_ptr<ClipSet>(std::shared_ptr<ClipSet>(), &clips);
  controller->layers.push_back({"Base Layer", {}, 0});
  for (auto& clip : clips.clips) {
    for (auto& track : clip->tracks) Connect(track, motions.name, clip->name);
    controller->AddState(0, clip->name, clips);
  }
  return !bones.empty() && !slots.empty();
}

const Rig* Rig::Find(std::string_view name) {
  static Lasting<std::map<std::string, std::unique_ptr<Rig>, std::less<>>> rigs;
  auto found = rigs->find(name);
  if (found == rigs->end()) {
    auto rig = std::make_unique<Rig>();
    if (!rig->Load(std::string(name))) rig = nullptr;
    found = rigs->emplace(name, std::move(rig)).first;
  }
  return found->second.get();
}

// ---- poses ----------------------------------------------------------------------------------------------------------
void FigurePose::Rest(const Rig& rig) {
  bones.assign(rig.bones.size(), {});
  slots.resize(rig.slots.size());
  for (std::size_t i = 0; i < slots.size(); ++i) slots[i] = {1, {}, rig.slots[i].look};
}

void FigurePose::Apply(const ClipData& clip, float seconds) {
  for (auto& track : clip.tracks) {
    if (track.part < 0) continue;
    const auto part = std::size_t(track.part);
    switch (track.property) {
      case Property::X: bones[part].x = track.At(seconds); break;
      case Property::Y: bones[part].y = track.At(seconds); break;
      case Property::Turn: bones[part].turn = track.At(seconds); break;
      case Property::Scale: bones[part].scaleX = bones[part].scaleY = track.At(seconds); break;
      case Property::ScaleX: bones[part].scaleX = track.At(seconds); break;
      case Property::ScaleY: bones[part].scaleY = track.At(seconds); break;
      case Property::Opacity: slots[part].opacity = track.At(seconds); break;
      case Property::Tint: slots[part].tint = track.ColourAt(seconds); break;
      case Property::Show: slots[part].look = int(track.At(seconds)); break;
      default: break;
    }
  }
}

void FigurePose::BlendFrom(const FigurePose& before, float share) {
  if (share >= 1 || before.bones.size() != bones.size()) return;
  share = share * share * (3 - 2 * share);
  for (std::size_t i = 0; i < bones.size(); ++i) {
    const Bone& a = before.bones[i];
    Bone& b = bones[i];
    b.x = Lerp(a.x, b.x, share);
    b.y = Lerp(a.y, b.y, share);
    b.turn = a.turn + std::remainder(b.turn - a.turn, 360.f) * share;  // the short way round
    b.scaleX = Lerp(a.scaleX, b.scaleX, share);
    b.scaleY = Lerp(a.scaleY, b.scaleY, share);
  }
}

std::vector<Turn> FigurePose::Solve(const Rig& rig, const std::vector<Build>& build) const {
  std::vector<Turn> turns(bones.size());
  for (std::size_t i = 0; i < bones.size(); ++i) {
    const Bone& b = bones[i];
    const Vec2 joint = build[i].joint;
    const float angle = -b.turn * std::numbers::pi_v<float> / 180, cosine = std::cos(angle), sine = std::sin(angle),
                width = b.scaleX * build[i].size.x, height = b.scaleY * build[i].size.y;
    Turn t{cosine * width, sine * width, -sine * height, cosine * height, 0, 0};
    t.x = joint.x + b.x - (t.a * joint.x + t.c * joint.y);  // about the joint
    t.y = joint.y - b.y - (t.b * joint.x + t.d * joint.y);
    turns[i] = rig.bones[i].parent < 0 ? t : turns[std::size_t(rig.bones[i].parent)] * t;
  }
  return turns;
}
}  // namespace engine
