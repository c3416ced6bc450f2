#include "particles.h"

#include "canvas.h"
#include "clock.h"
#include "tree.h"

namespace {

const Registered<Particles> registered("Particles");

constexpr size_t maxSparks = 500;  // per object

}  // namespace

void Particles::play() {
  emitting_ = true;
  time_ = pending_ = 0;
  for (int i = 0; i < burst; ++i) emit();
}

void Particles::stop() { emitting_ = false; }

void Particles::onShow() {
  sparks_.clear();
  if (auto_) play();
}

void Particles::emit() {
  if (sparks_.size() >= maxSparks) return;
  const float way = angle.draw() * float(M_PI / 180);
  Spark spark{{visualRandom.range(-area.x / 2, area.x / 2), visualRandom.range(-area.y / 2, area.y / 2)},
              Vec2{std::cos(way), std::sin(way)} * speed.draw(),
              0,
              life.draw(),
              across.draw(),
              turn.draw(),
              spin.draw()};
  if (stay) {
    const Transform transform = node().transform();
    const Vec2 middle = transform({});
    spark.speed = transform(spark.speed) - middle;
    spark.place = transform(spark.place);
    spark.width *= Vec2{transform.a, transform.b}.length();
  }
  sparks_.push_back(spark);
}

void Particles::update() {
  const float step = Clock::delta();
  if (!playing() || step == 0) return;
  for (Spark& spark : sparks_) {
    spark.age += step;
    spark.speed += pull * step;
    spark.place += spark.speed * step;
    spark.turn += spark.spin * step;
  }
  std::erase_if(sparks_, [](const Spark& spark) { return spark.age >= spark.life; });
  if (emitting_) {
    time_ += step;
    for (pending_ += rate * step; pending_ >= 1; --pending_) emit();
    if (time_ >= duration) loop ? play() : stop();
  }
  needsRedraw = true;
}

void Particles::draw(Canvas& canvas) const {
  const Picture* picture = sparks_.empty() ? nullptr : Atlases::find(atlas_, sprite_);
  if (!picture || picture->width == 0) return;
  if (stay) canvas.useScreenUnits();
  canvas.setAdditive(light);
  const float height = float(picture->height) / float(picture->width);
  for (const Spark& spark : sparks_) {
    const float age = spark.age / spark.life, width = spark.width * mix(1.f, grow, age);
    canvas.drawRotated(*picture, spark.place, {width, width * height}, spark.turn, mix(color(), last, age));
  }
}

void Particles::read(const Attributes& a) {
  Widget::read(a);
  const auto span = [&](std::string_view name, Span& value) {
    const Vec2 both = a.both(name, {value.low, value.high});
    value = {both.x, both.y};
  };
  atlas_ = a.text("atlas", atlas_);
  sprite_ = a.text("sprite", sprite_);
  duration = a.number("duration", duration);
  loop = a.flag("loop", loop);
  burst = int(a.number("burst", float(burst)));
  rate = a.number("rate", rate);
  span("life", life);
  span("speed", speed);
  span("angle", angle);
  span("across", across);
  span("turn", turn);
  span("spin", spin);
  area = a.pair("area", area);
  pull = a.pair("pull", pull);
  grow = a.number("grow", grow);
  last = a.color("last", color().withAlpha(0));
  stay = a.flag("stay", stay);
  light = a.flag("light", light);
  auto_ = a.flag("auto", auto_);
}
