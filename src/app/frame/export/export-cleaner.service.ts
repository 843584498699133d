import { inject, Service } from '@angular/core';
import { AlertService } from '../../core/alert.service';
import { saveFile } from '../../core/device/files';
import { ToastService } from '../../core/toast.service';
import { cleanExport, type ExportFormat } from './clean-export';

/** Lets staff clean the texts of an exported file. Nothing leaves the device. */
@Service()
export class ExportCleanerService {
  private readonly alerts = inject(AlertService);
  private readonly toasts = inject(ToastService);

  async cleanJSONHTML(chosen: Event | FileList | File[]): Promise<void> {
    const field = chosen instanceof Event ? (chosen.target as HTMLInputElement) : undefined;
    const file = (field?.files ?? (chosen as FileList))[0] as File | undefined;
    // Lets the user choose the same file again, for another format.
    if (field) field.value = '';
    const format = await this.askFormat();
    if (!file) return;
    try {
      const made = cleanExport(file.name, await file.text(), format);
      if (made) saveFile(new Blob([made.content], { type: made.type }), made.name);
      else void this.toasts.presentToast('This file can’t be converted to that format');
    } catch (error) {
      console.error('export', error);
      void this.toasts.presentToast('This file could not be read');
    }
  }

  private async askFormat(): Promise<ExportFormat> {
    const formats: ExportFormat[] = ['No', 'Markdown', 'CSV', 'TEXT'];
    const { role } = await this.alerts.open({
      header: 'Convert to Markdown or CSV?',
      buttons: formats.map((format) => ({ text: format, role: format })),
    });
    return formats.find((format) => format === role) ?? 'No';
  }
}
