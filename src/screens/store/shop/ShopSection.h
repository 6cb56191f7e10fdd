/*
 * The shop's sections; UIShop creates them in this order.
 */
#pragma once

enum class ShopSection { Special, Variable, Chests, Rez, Ruvizaz };
