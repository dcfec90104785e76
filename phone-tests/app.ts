import path from 'node:path';
import { test as base, expect } from '@playwright/test';
import type { CompanySettings } from '#standin/company/configuration';
import type { Phone } from '#standin/phone/Phone';
import { startPhone } from '#standin/phone/startPhone';

interface Fixtures {
  /** What the company has otherwise than the sample company. */
  company: CompanySettings;
  /** The Android bundle on a phone of its own, with a server of its own. */
  phone: Phone;
}

export const test = base.extend<Fixtures>({
  company: [{}, { option: true }],
  phone: async ({ company }, use) => {
    const bundle = path.join(__dirname, '..', process.env.PHONE_BUILD ?? 'build/android', 'index.android.js');
    const phone = await startPhone({ bundle, company });
    await use(phone);
    const { errors, log } = phone;
    await phone.stop();
    // No test passes while the app fails unseen.
    expect(errors).toEqual([]);
    // Whoever gets a report of the phone's faults can read its log.
    expect(log.filter(line => line.includes('session-'))).toEqual([]);
  },
});

export { expect };
