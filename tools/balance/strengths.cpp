#include "strengths.h"

#include <numeric>

namespace {

using Matrix = std::vector<std::vector<double>>;

// The inverse of a symmetric matrix with a dominant diagonal.
Matrix inverseOf(Matrix left) {
  Matrix right(left.size(), std::vector<double>(left.size()));
  for (size_t i = 0; i < left.size(); ++i) right[i][i] = 1;
  for (size_t pivot = 0; pivot < left.size(); ++pivot)
    for (size_t row = 0; row < left.size(); ++row) {
      const double factor = row == pivot ? 1 - 1 / left[pivot][pivot] : left[row][pivot] / left[pivot][pivot];
      for (Matrix* matrix : {&left, &right})
        for (size_t i = 0; i < left.size(); ++i) (*matrix)[row][i] -= factor * (*matrix)[pivot][i];
    }
  return right;
}

}  // namespace

// Logistic regression with Newton's method. Each kind starts as average, plus or minus 25 %, so a few duels change little.
std::map<int, Strength> strengthsIn(const std::vector<Duel>& duels) {
  constexpr double priorDeviation = 0.5;
  std::map<int, size_t> places;
  for (const Duel& duel : duels)
    for (const auto& deck : duel.decks)
      for (const int kind : deck) places.try_emplace(kind, places.size());
  std::vector<double> values(places.size());
  Matrix covariance;
  for (int step = 0; step < 6; ++step) {
    std::vector<double> gradient;
    Matrix hessian(values.size(), std::vector<double>(values.size()));
    for (size_t i = 0; i < values.size(); ++i) {
      hessian[i][i] = 1 / (priorDeviation * priorDeviation);
      gradient.push_back(-values[i] * hessian[i][i]);
    }
    for (const Duel& duel : duels) {
      std::vector<std::pair<size_t, int>> dice;  // 1: on the first side, -1: on the second
      double sum = 0;
      for (const int side : {0, 1})
        for (const int kind : duel.decks[size_t(side)]) {
          dice.emplace_back(places.at(kind), side == 0 ? 1 : -1);
          sum += dice.back().second * values[dice.back().first];
        }
      const double chance = chanceToWin(sum), won = duel.winner < 0 ? 0.5 : duel.winner == 0;
      for (const auto& [i, sign] : dice) {
        gradient[i] += sign * (won - chance);
        for (const auto& [other, otherSign] : dice) hessian[i][other] += sign * otherSign * chance * (1 - chance);
      }
    }
    covariance = inverseOf(hessian);
    for (size_t i = 0; i < values.size(); ++i)
      values[i] += std::inner_product(gradient.begin(), gradient.end(), covariance[i].begin(), 0.0);
  }
  std::map<int, Strength> strengths;
  for (const auto& [kind, i] : places) strengths[kind] = {values[i], std::sqrt(covariance[i][i])};
  return strengths;
}
