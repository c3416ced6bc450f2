// Particles such as sparks, smoke and leaves: sprites that fly off and fade. They are only visual: no game rule reads them.
// Templates define what they do.
#pragma once
#include "atlas.h"
#include "random.h"
#include "widget.h"

class Particles : public Widget {
 public:
  static constexpr Order order = Order::animation;
  struct Span {  // a random value between the two
    float low = 0, high = 0;
    float draw() const { return visualRandom.range(low, high); }
  };

  float duration = 1;            // how long it emits, in seconds
  bool loop = false;             // starts again after `duration`
  int burst = 0;                 // number emitted at the start
  float rate = 0;                // number emitted per second after that
  Span life{0.5f, 0.8f};         // lifetime in seconds
  Span speed{80, 160};           // in units per second
  Span angle{0, 360};            // flight direction in degrees; 90 is up
  Span across{16, 24};           // width in units
  Span turn;                     // rotation at the start, in degrees
  Span spin;                     // in degrees per second
  Vec2 area;                     // particles start anywhere in it
  Vec2 pull;                     // acceleration, in units per second squared; {0, -300} makes them fall
  float grow = 1;                // size at the end, as a share of the size at the start
  Color last{255, 255, 255, 0};  // colour at the end
  bool stay = false;             // particles stay behind when the object moves, as in a trail
  bool light = true;             // particles brighten what lies below

  void setSprite(std::string_view sprite) { sprite_ = sprite; }
  void play();
  void stop();  // particles in flight continue
  bool playing() const { return emitting_ || !sparks_.empty(); }

  void draw(Canvas& canvas) const override;
  void update() override;
  void onShow() override;  // plays, unless the template says auto="no"

  // The attributes are sprite="fx_spark", atlas="Effects" and the names above. A Span is "80 160", or "80" for both.
  void read(const Attributes& attributes) override;

 private:
  struct Spark {
    Vec2 place, speed;
    float age, life, width, turn, spin;
  };
  void emit();

  std::string atlas_, sprite_;
  bool auto_ = true, emitting_ = false;
  float time_ = 0, pending_ = 0;
  std::vector<Spark> sparks_;
};
