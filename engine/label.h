// A text. Its size is known as soon as it is set. "[FF0000]" colours what follows, "[-]" ends that.
#pragma once
#include "letters.h"
#include "widget.h"

class Label : public Widget {
 public:
  enum class Fit {
    grow,    // the label is as large as its text
    wrap,    // as wide as it was made, and as high as its text
    shrink,  // the size stays, and letters grow smaller until the text fits
    cut      // the size stays, and "…" ends what doesn't fit
  };
  enum class Align { left, middle, right };

  const std::string& text() const { return text_; }  // as it was set
  void setText(std::string_view text);               // and clears the key
  const std::string& key() const { return key_; }
  void setKey(std::string_view key);  // the text of that name, now and whenever the texts change

  // Where keys find their texts, once these are ready; all labels with a key are written anew.
  static void setTexts(std::function<std::string(std::string_view key)> texts);

  float fontSize() const { return fontSize_; }
  float shownSize() const { return shownSize_; }  // of the letters, after shrinking
  void setFontSize(float size);
  Fit fit() const { return fit_; }
  void setFit(Fit fit);
  void setTags(bool on);                        // off for what players wrote: brackets are brackets
  void setOutline(std::optional<Color> color);  // with a drop below; none on paper

  void draw(Canvas& canvas) const override;

  // text="Claim" or key="UI_Claim", font="30" outline="2B1650" fit="wrap" align="left" tags="no" line="1.4";
  // with a size it shrinks, without one it grows
  void read(const Attributes& attributes) override;
  void awake() override;

 protected:
  void sizeChanged() override;

 private:
  struct Letter {
    char32_t code;
    std::optional<Color> color;  // of a tag
    Vec2 place;                  // its start on the line, from the box's upper left corner
  };
  struct Line {
    size_t from, to;
    float width;
  };
  struct Lines {
    std::vector<Line> lines;
    float width = 0;         // of the longest
    bool brokeWord = false;  // one was longer than a line
  };
  void write(std::string_view text);
  void arrange();
  Lines fitLines();
  Lines breakLines(float fontSize, float width) const;
  void fillLastLine(Lines& lines) const;
  void showLine(Line line, float y, bool isCut);
  float advance(size_t letter) const;
  float heightOf(size_t lines, float fontSize) const;
  void drawLetters(Canvas& canvas, Color color, bool tagged, float outline, float drop) const;
  template <class T>
  void change(T& member, const T& value);

  std::string text_, key_;
  float fontSize_ = 26, lineHeight_ = 1.25f;
  Fit fit_ = Fit::grow;
  std::optional<Align> align_;
  std::optional<Color> outline_;
  bool tags_ = true, arranging_ = false;

  std::vector<Letter> written_, shown_;
  Letters::Font font_ = Letters::Font::main;
  float shownSize_ = 26;  // of the font, after shrinking
};
