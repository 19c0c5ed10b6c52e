#include <SDL.h>

#include <algorithm>
#include <sstream>

#include "engine/data.h"
#include "engine/phone.h"
#include "engine/phone/later.h"

// The store's stand-in. What was paid lies in a file until the game has confirmed it: "transaction product payload" a
// line.
namespace engine {
namespace {
struct Purchase {
  std::string transaction, product, payload;

  std::string Receipt() const {
    return "{\"Store\":\"demo\",\"TransactionID\":\"" + transaction + "\",\"Payload\":\"{\\\"product\\\":\\\"" +
           product + "\\\",\\\"player\\\":" + payload + "}\"}";
  }
};

std::vector<Purchase> OpenPurchases() {
  std::vector<Purchase> all;
  std::istringstream lines(ReadFile(PhoneFile("purchases")).value_or(""));
  for (Purchase p; lines >> p.transaction >> p.product && std::getline(lines.ignore(), p.payload);) all.push_back(p);
  return all;
}

bool Write(const std::vector<Purchase>& all) {
  std::string text;
  for (auto& p : all) text += p.transaction + " " + p.product + " " + p.payload + "\n";
  return WriteFile(PhoneFile("purchases"), text, FileAccess::Private);
}

// resources/store.txt: id, price in yen, title
std::vector<Product> PriceList() {
  std::vector<Product> list;
  std::istringstream lines(ReadFile(Paths::Resources() + "/store.txt").value_or(""));
  for (std::string line; std::getline(lines, line);) {
    std::istringstream words(line);
    Product product;
    if (!(words >> product.id >> product.price)) continue;
    std::getline(words >> std::ws, product.title);
    product.description = product.title;
    product.currency = "JPY";
    product.priceText = "¥" + std::to_string(int(product.price));
    product.available = true;
    list.push_back(product);
  }
  return list;
}

Product Delivery(const std::vector<Product>& products, const Purchase& purchase) {
  auto known = std::find_if(products.begin(), products.end(), [&](auto& p) { return p.id == purchase.product; });
  Product product = known != products.end() ? *known : Product{};
  product.id = purchase.product;
  product.transaction = purchase.transaction;
  product.receipt = purchase.Receipt();
  return product;
}

// "ask", "buy", "cancel" or "fail"; without a window nobody can be asked.
std::string HowToAnswer() {
  const char* screen = SDL_GetCurrentVideoDriver();
  const bool seen = screen && std::string_view(screen) != "offscreen" && std::string_view(screen) != "dummy";
  return Config::Text("store", seen ? "ask" : "buy");
}
}  // namespace

void Store::Open(std::vector<std::string> ids) {
  products_.clear();
  const int run = ++run_;
  Later({anyone, [this, run, ids = std::move(ids)] {
    if (run != run_) return;  // opened again meanwhile
    products_ = PriceList();
    std::erase_if(products_, [&](auto& p) { return std::find(ids.begin(), ids.end(), p.id) == ids.end(); });
    open_ = true;
    opened(true);
    for (auto& purchase : OpenPurchases())
      Later({anyone, [this, purchase] { delivered(Delivery(products_, purchase)); }});
  }});
}

const std::vector<Product>& Store::Products() const { return products_; }

bool Store::Buy(const std::string& id, const std::string& payload) {
  auto product = std::find_if(products_.begin(), products_.end(), [&](auto& p) { return p.id == id; });
  if (!open_ || buying_ || product == products_.end()) return false;
  buying_ = true;
  const std::string answer = HowToAnswer();
  Callback<void(bool)> pay{anyone, [this, id, payload](bool yes) {
    buying_ = false;
    const Purchase purchase{NewId(), id, payload};
    auto all = OpenPurchases();
    all.push_back(purchase);
    if (yes && Write(all))
      delivered(Delivery(products_, purchase));  // on disk before anybody hears of it
    else
      failed(id);
  }};
  if (answer == "ask")
    Phone::Dialog("ストア", product->title + "\n" + product->priceText + "（おためし：お金はかかりません）", "購入する",
                  "やめる", pay);
  else
    Later({anyone, [pay, yes = answer == "buy"] { pay(yes); }});
  return true;
}

void Store::Confirm(const std::string& transaction) {
  auto all = OpenPurchases();
  std::erase_if(all, [&](auto& p) { return p.transaction == transaction; });
  Write(all);
}
}  // namespace engine
