#pragma once
#include <string>

#include "presentation/windows/DialogAction.h"

struct Failure;

// The questions and messages between a tap on a price and its request.
namespace Checkout {

// With both currencies, the Ruvizaz are what is shown.
struct Price {
    int64_t Ruvizaz = 0, Rez = 0;

    std::string Text() const;  // picture and number; empty for what is free
};

bool CanAfford(const Price& price);  // if not, the player has been told
// Asks, with the counter of the currency above the question.
void Confirm(const Price& price, DialogAction onConfirm, DialogAction onCancel = nullptr);
void ShowOfferGone();
void ShowFailure(const Failure& failure);  // of the request

}  // namespace Checkout
