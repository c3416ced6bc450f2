// Sparks, smoke, leaves: sprites that fly off and fade. Only for the eye, so no rule reads them; what they do
// stands in the template.
#pragma once
#include "atlas.h"
#include "random.h"
#include "widget.h"

class Particles : public Widget {
 public:
  static constexpr Order order = Order::animation;
  struct Span {  // any value between the two
    float low = 0, high = 0;
    float draw() const { return looks.range(low, high); }
  };

  float duration = 1;            // how long it emits, in seconds
  bool loop = false;             // again and again
  int burst = 0;                 // at once at the beginning
  float rate = 0;                // and then so many a second
  Span life{0.5f, 0.8f};         // in seconds
  Span speed{80, 160};           // in units a second
  Span angle{0, 360};            // the way they fly; 90 is up
  Span across{16, 24};           // how wide they are, in units
  Span turn;                     // to begin with, in degrees
  Span spin;                     // in degrees a second
  Vec2 area;                     // they begin anywhere in it
  Vec2 pull;                     // changes their speed, in units a second: {0, -300} lets them fall
  float grow = 1;                // their size at the end
  Color last{255, 255, 255, 0};  // their colour at the end
  bool stay = false;             // they stay where they are when the object moves: trails
  bool light = true;             // they brighten what lies below

  void setSprite(std::string_view sprite) { sprite_ = sprite; }
  void play();
  void stop();  // those that fly fly on
  bool playing() const { return emitting_ || !sparks_.empty(); }

  void draw(Canvas& canvas) const override;
  void update() override;
  void onShow() override;  // plays, unless the template says auto="no"

  // sprite="fx_spark" atlas="Effects" and the names above; spans as "80 160" or "80"
  void read(const Attributes& attributes) override;

 private:
  struct Spark {
    Vec2 place, speed;
    float age, life, width, turn, spin;
  };
  void emit();

  std::string atlas_, sprite_;
  bool auto_ = true, emitting_ = false;
  float time_ = 0, owed_ = 0;
  std::vector<Spark> sparks_;
};
