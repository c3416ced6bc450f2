#include "coupon.h"

#include "engine/format.h"
#include "net/answers.h"
#include "ui/click_binding.h"
#include "ui/requests.h"
#include "ui/windows.h"

namespace ProcessButton {
namespace {

Window CouponPopUp{Lasts::page};

void SendCoupon() {
  const std::string code = typedText(CouponPopUp.find("Input"));
  if (!code.empty()) sendtotalpacket(Totalpacket_type::registcoupon, code);
}

// The server can have the game close a window. It does so only for this one.
void DestroyObject(const GameManager::Record& record) {
  constexpr std::string_view coupon = "6";
  if (record.key == coupon) destroy(CouponPopUp, readFloat(record.data).value_or(0));
}
const GameManager::Records records{{wire::BT_::DestroyObject, DestroyObject}};

}  // namespace

void ShowCouponPopUp() {
  openWindow(CouponPopUp, "PopUp/CouponPopUp");
  onClick(CouponPopUp.find("BtnDiaOk"), SendCoupon);
}

}  // namespace ProcessButton
