import { shallowRef, watch } from 'vue'
import { ApiService } from '../../core/api/ApiService'
import { useNewestRequest } from '../../core/useNewestRequest'

/** The photo of a record, by its document. Whoever looks at the record can do without it. */
export function usePhoto(documentId: () => number | null | undefined) {
  const photo = shallowRef<string>()
  const beginRead = useNewestRequest()

  watch(
    documentId,
    async (id) => {
      const isCurrent = beginRead()
      // Nobody is shown with another's face, not even for a moment.
      photo.value = undefined
      if (!id) return
      try {
        const { data } = await ApiService.fetchDocument<{ file: string }>(id)
        if (isCurrent()) photo.value = data.file
      } catch (failure) {
        console.error('Unable to read the photo', failure)
      }
    },
    { immediate: true },
  )

  return photo
}
