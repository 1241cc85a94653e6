import { expect, test } from './student';

test('the app opens', async ({ page }) => {
  await page.goto('/');
  await expect(page.getByText('Your study companion')).toBeVisible();
});
