// Shows a text. Its size is known as soon as the text is set. "[FF0000]" colours the text after it, "[-]" ends the colour.
#pragma once
#include "letters.h"
#include "widget.h"

class Label : public Widget {
 public:
  enum class Fit {
    grow,    // the label is as large as its text
    wrap,    // the width stays, and the height follows the text
    shrink,  // the size stays, and the letters shrink until the text fits
    cut      // the size stays, the letters shrink a little, and "..." replaces what still doesn't fit
  };
  enum class Align { left, middle, right };

  const std::string& text() const { return text_; }  // as set, including tags
  void setText(std::string_view text);               // also clears the key
  const std::string& key() const { return key_; }
  void setKey(std::string_view key);  // shows the text with this key, also after the texts change

  // Sets the function that finds a key's text, and updates all labels with a key.
  static void setTextSource(std::function<std::string(std::string_view key)> source);

  float fontSize() const { return fontSize_; }
  float shownSize() const { return shownSize_; }  // font size after shrinking
  void setFontSize(float size);
  Fit fit() const { return fit_; }
  void setFit(Fit fit);
  void setTags(bool on);                        // off for texts by players, where brackets are only brackets
  void setOutline(std::optional<Color> color);  // thicker below the letters, like a shadow; none: no outline

  void draw(Canvas& canvas) const override;

  // text="Claim" or key="UI_Claim", font="30" outline="2B1650" fit="wrap" align="left" tags="no" line="1.4". By default, a
  // label with a size shrinks its text, and one without grows.
  void read(const Attributes& attributes) override;
  void awake() override;

 protected:
  void sizeChanged() override;

 private:
  struct Letter {
    char32_t code;
    std::optional<Color> color;  // from a tag
    Vec2 place;                  // start on the baseline, from the box's upper left corner
  };
  struct Line {
    size_t from, to;
    float width;
  };
  struct Lines {
    std::vector<Line> lines;
    float width = 0;         // of the longest line
    bool brokeWord = false;  // a word was longer than a line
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

  std::vector<Letter> letters_, shownLetters_;
  Letters::Font font_ = Letters::Font::main;
  float shownSize_ = 26;  // font size after shrinking
};
