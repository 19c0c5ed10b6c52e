#pragma once
// Figures from inside: rigs, their pose at a moment, and the pictures of a hero.
#include <map>
#include "engine/motion/controllers.h"

namespace engine {
// A bone's place in the drawing: 2 x 2 matrix and offset, y down.
struct Turn {
  float a = 1, b = 0, c = 0, d = 1, x = 0, y = 0;

  friend Turn operator*(const Turn& p, const Turn& q) {
    return {p.a * q.a + p.c * q.b, p.b * q.a + p.d * q.b,       p.a * q.c + p.c * q.d,
            p.b * q.c + p.d * q.d, p.a * q.x + p.c * q.y + p.x, p.b * q.x + p.d * q.y + p.y};
  }

  Vec2 operator()(Vec2 v) const { return {a * v.x + c * v.y + x, b * v.x + d * v.y + y}; }
};

// One drawing that a whole cast shares: its joints, and what lies on them. The format (drawing units, y down):
//   skeleton chibi 400 460 200 424 unit=190       size, the point on the ground, drawing units in a world unit
//   bone torso hip 200 342                        name, parent or "-", joint
//   joint tuft_n hair=braids 128 216              the joint of a bone for those whose recipe has that word
//   slot eyes face open                           name, bone, what it shows at rest; back to front
//   slot hair_back hair_back by=hair              drawn in the style that the recipe gives for "hair"
class Rig {
 public:
  struct Bone {
    std::string name;
    int parent = -1;
    Vec2 joint;
  };

  struct Slot {
    std::string name, style;  // style: the recipe word that picks its drawing
    int bone = 0, look = 0;   // look: what it shows at rest, an index into looks
    std::vector<int> shows;   // all that it ever shows
  };

  // Of the drawing; needs: other groups with pieces that it uses.
  struct Group {
    std::string text;
    std::vector<std::string> needs;
  };

  struct Joint {
    int bone = 0;
    std::string word, style;
    Vec2 at;
  };

  std::string name;
  Vec2 size, ground;
  float unit = 190;
  std::vector<Bone> bones;
  std::vector<Joint> joints;  // where a style moves them
  std::vector<Slot> slots;
  std::vector<std::string> looks;  // every word that a slot can show; 0 is ""
  std::string head;                // the drawing up to its first group; colours go before "</style>"
  std::map<std::string, Group, std::less<>> groups;
  ClipSet clips;
  Shared<ControllerData> controller;  // a state for each clip

  // -1.
  int FindBone(std::string_view) const, FindSlot(std::string_view) const;

  // "" when there is nothing to draw.
  std::string GroupOf(const Slot&, std::string_view style, std::string_view look) const;

  // Null when there is none.
  static const Rig* Find(std::string_view name);

 private:
  bool Load(const std::string& name);
  bool ReadSkeleton(const WordFile&);
  void ReadSlot(const WordFile&, const WordLine&);

  // Finds the bone or slot that the track moves, and numbers the looks that it shows. The names are for the log.
  void Connect(Track&, const std::string& file, const std::string& clip);

  int Look(const std::string&);
};

// A hero's own shape of a bone: factors, and the joint in the drawing.
struct Build {
  Vec2 size{1, 1}, joint;
};

// What clips write.
struct FigurePose {
  struct Bone {
    float x = 0, y = 0, turn = 0, scaleX = 1, scaleY = 1;
  };

  struct Slot {
    float opacity = 1;
    Colour tint;
    int look = 0;
  };

  std::vector<Bone> bones;
  std::vector<Slot> slots;
  void Rest(const Rig&);
  void Apply(const ClipData&, float seconds);

  // Share 1: this pose alone.
  void BlendFrom(const FigurePose&, float share);

  std::vector<Turn> Solve(const Rig&, const std::vector<Build>&) const;
};

// A hero of the cast: how its slots are drawn, its colours, and the pictures made from them. Shared by all figures of
// it. The format of cast.txt:
//   kit  ninja torso=kimono c.main=#9d51a0        words to reuse, also in other kits
//   hero 701 Kaede ninja hair=pony b.head=1.1     id, name, kits and own words; own words win.
//                                                 c.: a colour, b.: a bone's size
class Hero {
 public:
  // In the drawing.
  struct Part {
    Shared<Picture> picture;
    Vec2 at, size;
    std::string name;
  };

  std::string id, name;
  std::map<std::string, std::string, std::less<>> words;
  const Rig* rig = nullptr;
  std::vector<Build> build;  // of each bone

  // Null when there is none.
  static Hero* Find(std::string_view id);

  // Ids, in the order of the cast.
  static std::vector<std::string> All();

  // Has the drawing read on another thread. False: it is there already.
  bool Order();

  // Show does not wait for it any more.
  bool Ready() const;

  // Null: nothing.
  const Part* Show(int slot, int look, bool half);

 private:
  // The SVG with its colours, parsed.
  struct Drawing;

  std::shared_ptr<Drawing> drawing_;
  std::map<std::string, Part, std::less<>> parts_[2];  // by group; [1]: half size
  std::vector<const Part*> shown_[2];                  // slot × look: what Show has found
  std::vector<bool> known_[2];
  const Part* Make(const std::string& group, bool half);
};

struct Figure::Body {
  std::string id;        // the animator and the drawing see a changed `hero` at once
  Hero* hero = nullptr;  // null: none of that name
  FigurePose pose;       // the one that is drawn
};
}  // namespace engine
