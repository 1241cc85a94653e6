/** The same items in a random order (Fisher–Yates). One number is drawn for each place, from the last on. */
export function shuffled<Item>(items: readonly Item[], random: () => number = Math.random): Item[] {
  const order = [...items];
  for (let place = order.length - 1; place > 0; place--) {
    const chosen = Math.floor(random() * (place + 1));
    [order[place], order[chosen]] = [order[chosen] as Item, order[place] as Item];
  }
  return order;
}
